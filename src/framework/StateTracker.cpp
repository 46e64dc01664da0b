/*
 * Keeps a record for each registered observer and calls those that match a transition. The map and
 * the Registration share ownership of a record. Unregistering disconnects the observer at once,
 * but the map entry stays until the next NotifyObservers() sweeps it out.
 */
#include "framework/StateTracker.h"

#include "framework/base/BaseException.h"
#include "framework/base/DisconnectableTarget.h"
#include "framework/base/IdGenerator.h"

#include <utility>
#include <vector>

struct CStateTracker::Registration::ObserverRecord
{
    // Empty if the observer accepts a transition from any state.
    const std::optional<DTMState> from;
    const DTMState to;
    DisconnectableTarget<IStateObserver> observer;
};

CStateTracker::Registration& CStateTracker::Registration::operator=(Registration&& other) noexcept
{
    Unregister();
    m_record = std::move(other.m_record);
    return *this;
}

void CStateTracker::Registration::Unregister()
{
    // Moving the pointer out makes a second call do nothing, such as the destructor after an
    // explicit Unregister(). The local copy keeps the record alive during Disconnect().
    if (const std::shared_ptr<ObserverRecord> record = std::move(m_record)) record->observer.Disconnect();
}

CStateTracker::Registration CStateTracker::RegisterTransitionObserver(DTMState from, DTMState to,
                                                                      IStateObserver& observer)
{
    return Register(from, to, observer);
}

CStateTracker::Registration CStateTracker::RegisterStateObserver(DTMState to, IStateObserver& observer)
{
    return Register(std::nullopt, to, observer);
}

CStateTracker::Registration CStateTracker::Register(std::optional<DTMState> from, DTMState to, IStateObserver& observer)
{
    const std::shared_ptr<Registration::ObserverRecord> record(
        new Registration::ObserverRecord{from, to, DisconnectableTarget<IStateObserver>(observer)});
    const std::scoped_lock lock(m_mutex);
    // The map is sorted by id, so observers are called in registration order as long as the ids
    // rise.
    m_observerRecords.emplace(CIdGenerator::GetId(), record);
    return Registration(record);
}

void CStateTracker::NotifyObservers(DTMState oldState, DTMState state, const Text& reason)
{
    std::vector<std::shared_ptr<Registration::ObserverRecord>> matching;
    {
        const std::scoped_lock lock(m_mutex);
        // Remove the records that only this map still holds. Their observers have unregistered.
        std::erase_if(m_observerRecords, [](const auto& entry) { return entry.second.use_count() == 1; });
        for (const auto& [id, record] : m_observerRecords) {
            // An empty `from` is replaced by `oldState` and therefore matches. With `from` set to
            // GoingOnline, a change from Configured does not.
            if (record->to == state && record->from.value_or(oldState) == oldState) matching.push_back(record);
        }
    }
    // The mutex is free here, so an observer may register others or trigger another state change
    // without a deadlock.
    for (const auto& record : matching) {
        try {
            record->observer.Call([&](IStateObserver& observer) { observer.OnStateChanged(oldState, state, reason); });
        } catch (...) {
            LogException({});
        }
    }
}

void CStateTracker::RemoveAllObservers()
{
    const std::scoped_lock lock(m_mutex);
    // Registrations still hold their records, so they can unregister later.
    m_observerRecords.clear();
}
