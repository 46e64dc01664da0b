// Helpers for tests with several threads: an object that runs any function, and a thread for such objects.
#pragma once

#include "platform/Apartment.h"
#include "platform/ComObject.h"
#include "platform/InterfaceTable.h"
#include "platform/MessageLoop.h"
#include "platform/Proxy.h"
#include "platform/Thread.h"

#include <functional>

struct ITask : IDispatch
{
    static constexpr GUID iid = u"7C2B6C1E-2C0B-4B8C-8B3B-0B8E5F0A1C01"_guid;
    virtual HRESULT Do(ITask* with) = 0;

protected:
    ~ITask() = default;
};

class TaskProxy final : public Proxy<ITask>
{
    using Proxy::Proxy;
    HRESULT Do(ITask* with) override { return Call(&ITask::Do, with); }
};
inline const ProxyRegistration<TaskProxy> c_taskProxy;

class Task final : public ComObject<ITask>
{
public:
    using Work = std::function<HRESULT(ITask* with)>;

    explicit Task(Work work) : m_work(std::move(work)) {}
    HRESULT Do(ITask* with) override { return m_work(with); }

private:
    const Work m_work;
};

// Runs a message loop until this object is destroyed. Its tasks belong to this thread.
class TaskThread
{
public:
    TaskThread()
    {
        Event ready(Event::Reset::Automatic);
        m_thread = Thread([&] {
            const ApartmentScope scope;
            m_apartment = Apartment::Current();
            ready.Set();
            MessageLoop::Run();
        });
        ready.Wait();
    }
    ~TaskThread() { m_apartment->QuitMessageLoop(); }

    // Runs `work` on this thread and waits until it has finished. The calling thread serves no calls in the meantime.
    void Run(std::function<void()> work)
    {
        Event done(Event::Reset::Automatic);
        m_apartment->Post([&] {
            work();
            done.Set();
        });
        done.Wait();
    }

    // Creates a task on this thread. Returns its cookie, with which any thread can get the task from the
    // InterfaceTable.
    std::uint32_t Register(Task::Work work)
    {
        std::uint32_t cookie = 0;
        Run([&] { cookie = InterfaceTable::Register<ITask>(MakeObject<Task>(std::move(work)).Get()); });
        return cookie;
    }

private:
    std::shared_ptr<Apartment> m_apartment;
    Thread m_thread;
};
