// Notifies registered observers when the state of a DTM changes.
#pragma once

#include "framework/IStateObserver.h"

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

class CStateTracker
{
public:
    // Unregisters its observer when destroyed. A Registration may outlive its CStateTracker.
    class Registration
    {
    public:
        Registration() = default;
        Registration(Registration&& other) noexcept = default;
        Registration& operator=(Registration&& other) noexcept;
        ~Registration() { Unregister(); }

        // Unregisters the observer, and waits until other threads have finished calling it. Handles COM calls and
        // messages while waiting.
        void Unregister();

    private:
        friend class CStateTracker;
        struct ObserverRecord;
        explicit Registration(std::shared_ptr<ObserverRecord> record) : m_record(std::move(record)) {}
        std::shared_ptr<ObserverRecord> m_record;
    };

    ~CStateTracker() { RemoveAllObservers(); }

    [[nodiscard]] Registration RegisterTransitionObserver(DTMState from, DTMState to, IStateObserver& observer);

    // Like RegisterTransitionObserver(), but for transitions from any state.
    [[nodiscard]] Registration RegisterStateObserver(DTMState to, IStateObserver& observer);

    // Notifies the observers in the order of their registration. If an observer throws, logs the exception and
    // continues.
    void NotifyObservers(DTMState oldState, DTMState state, const Text& reason);

    void RemoveAllObservers();

private:
    Registration Register(std::optional<DTMState> from, DTMState to, IStateObserver& observer);

    std::mutex m_mutex; // Guards m_observerRecords. Released before an observer is called.
    std::map<std::uint32_t, std::shared_ptr<Registration::ObserverRecord>> m_observerRecords;
};
