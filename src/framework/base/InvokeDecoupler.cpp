/*
 * Starts a thread for each task and keeps the thread objects in a list, from which Invoke()
 * removes ended threads and WaitForAll() takes the rest.
 */
#include "framework/base/InvokeDecoupler.h"

#include "framework/base/BaseException.h"
#include "platform/Apartment.h"

#include <system_error>

bool CInvokeDecoupler::Invoke(std::unique_ptr<IDecoupledFunctionObject>&& task)
{
    if (!task) return false;

    const std::scoped_lock lock(m_mutex);
    m_threads.remove_if([](const Thread& thread) { return !thread.IsRunning(); });
    try {
        // The lambda gets a plain pointer, so `task` still owns the object if the thread cannot
        // start.
        m_threads.emplace_back([work = task.get()] {
            const std::unique_ptr<IDecoupledFunctionObject> owned(work);
            try {
                ApartmentScope apartment;
                owned->Execute();
            } catch (...) {
                LogException({});
            }
        });
    } catch (const std::system_error&) {
        return false;
    }
    static_cast<void>(task.release()); // The new thread now owns the task and deletes it.
    return true;
}

void CInvokeDecoupler::WaitForAll()
{
    for (;;) {
        // Waiting happens without the lock, so running tasks can still call Invoke(). The loop
        // then also waits for the threads they added.
        std::list<Thread> threads;
        {
            const std::scoped_lock lock(m_mutex);
            threads.swap(m_threads);
        }
        if (threads.empty()) return;
        for (Thread& thread : threads)
            WaitForObjectPumpingMessages(thread.GetEndedEvent());
    }
}
