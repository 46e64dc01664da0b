// Remembers who wants to hear of which change of a DTM's state, and tells them.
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
    // Ends with its holder, who may outlive the tracker. Afterwards the observer is not called any more: if another
    // thread is just calling it, the end waits for that, and serves calls meanwhile.
    class Registration
    {
    public:
        Registration() = default;
        Registration(Registration&& other) noexcept = default;
        Registration& operator=(Registration&& other) noexcept;
        ~Registration() { End(); }
        void End();

    private:
        friend class CStateTracker;
        struct Record;
        explicit Registration(std::shared_ptr<Record> record) : m_record(std::move(record)) {}
        std::shared_ptr<Record> m_record;
    };

    ~CStateTracker() { RemoveAllObservers(); }

    [[nodiscard]] Registration RegisterTransitionObserver(DTMState from, DTMState to, IStateObserver& observer);
    [[nodiscard]] Registration RegisterStateObserver(DTMState to, IStateObserver& observer); // From any state.

    // Tells the observers in the order of their registration. One that fails is logged and stops nobody.
    void TellObservers(DTMState oldState, DTMState state, const Text& reason);

    void RemoveAllObservers();

private:
    Registration Register(std::optional<DTMState> from, DTMState to, IStateObserver& observer);

    std::mutex m_mutex; // Guards the records. Never held while an observer is called.
    std::map<std::uint32_t, std::shared_ptr<Registration::Record>> m_records;
};
