#include "framework/StateTracker.h"

#include "framework/BaseException.h"
#include "framework/IdGenerator.h"
#include "platform/Event.h"

#include <thread>
#include <utility>
#include <vector>

struct CStateTracker::Registration::Record
{
    const std::optional<DTMState> from;
    const DTMState to;

    std::mutex mutex; // Guards the members below.
    IStateObserver* observer;
    int calls = 0;
    std::thread::id caller;
    Event idle{Event::Reset::Manual};

    Record(std::optional<DTMState> oldState, DTMState newState, IStateObserver& who)
        : from(oldState),
          to(newState),
          observer(&who)
    {
        idle.Set();
    }

    IStateObserver* BeginCall()
    {
        const std::scoped_lock lock(mutex);
        if (!observer) return nullptr;
        ++calls;
        caller = std::this_thread::get_id();
        idle.Clear();
        return observer;
    }

    void EndCall()
    {
        const std::scoped_lock lock(mutex);
        if (--calls == 0) idle.Set();
    }

    // Answers whether another thread is calling the observer right now.
    bool Detach()
    {
        const std::scoped_lock lock(mutex);
        observer = nullptr;
        return calls != 0 && caller != std::this_thread::get_id();
    }
};

CStateTracker::Registration& CStateTracker::Registration::operator=(Registration&& other) noexcept
{
    End();
    m_record = std::move(other.m_record);
    return *this;
}

void CStateTracker::Registration::End()
{
    const std::shared_ptr<Record> record = std::move(m_record);
    if (record && record->Detach()) WaitForObjectPumpingMessages(record->idle);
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
    auto record = std::make_shared<Registration::Record>(from, to, observer);
    const std::scoped_lock lock(m_mutex);
    m_records.emplace(CIdGenerator::GetId(), record);
    return Registration(std::move(record));
}

void CStateTracker::SetState(DTMState state, const Text& reason)
{
    DTMState oldState;
    std::vector<std::shared_ptr<Registration::Record>> matching;
    {
        const std::scoped_lock lock(m_mutex);
        oldState = std::exchange(m_state, state); // An observer may change the state again.
        std::erase_if(m_records,
                      [](const auto& entry) { return entry.second.use_count() == 1; }); // Its holder is gone.
        for (const auto& [id, record] : m_records) {
            if (record->to == state && record->from.value_or(oldState) == oldState) matching.push_back(record);
        }
    }
    for (const auto& record : matching) {
        IStateObserver* observer = record->BeginCall();
        if (!observer) continue;
        try {
            observer->OnStateChanged(oldState, state, reason);
        } catch (...) {
            ReportException({});
        }
        record->EndCall();
    }
}

void CStateTracker::RemoveAllObservers()
{
    const std::scoped_lock lock(m_mutex);
    m_records.clear();
}
