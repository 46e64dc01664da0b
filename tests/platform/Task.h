// Helpers for tests with several threads.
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

    // Runs the task's callback with `argument`, which may be null. Returns the callback's result.
    virtual HRESULT Do(ITask* argument) = 0;

protected:
    ~ITask() = default;
};

class TaskProxy final : public Proxy<ITask>
{
    using Proxy::Proxy;
    HRESULT Do(ITask* argument) override { return Call(&ITask::Do, argument); }
};
inline const ProxyRegistration<TaskProxy> c_taskProxy;

// A COM object that runs a callback.
class Task final : public ComObject<ITask>
{
public:
    using Work = std::function<HRESULT(ITask* argument)>;

    explicit Task(Work work) : m_work(std::move(work)) {}
    HRESULT Do(ITask* argument) override { return m_work(argument); }

private:
    const Work m_work;
};

// A thread that runs a message loop until this object is destroyed. Other threads can call the tasks that
// RegisterTask() creates on it.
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

    // Runs `work` on the task thread, and blocks the calling thread until `work` returns. A blocked thread does not
    // handle calls from other threads.
    void Run(std::function<void()> work)
    {
        Event done(Event::Reset::Automatic);
        m_apartment->Post([&] {
            work();
            done.Set();
        });
        done.Wait();
    }

    // Creates a task on the task thread. Any thread can pass the returned cookie to InterfaceTable::Get() and call the
    // task.
    std::uint32_t RegisterTask(Task::Work work)
    {
        std::uint32_t cookie = 0;
        Run([&] { cookie = InterfaceTable::Register<ITask>(MakeObject<Task>(std::move(work)).Get()); });
        return cookie;
    }

private:
    std::shared_ptr<Apartment> m_apartment;
    Thread m_thread;
};
