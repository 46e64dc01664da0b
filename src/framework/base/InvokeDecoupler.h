// Runs tasks in the background, each on its own thread.
#pragma once

#include "framework/base/IDecoupledFunctionObject.h"
#include "platform/Thread.h"

#include <list>
#include <memory>
#include <mutex>

class CInvokeDecoupler
{
public:
    ~CInvokeDecoupler() { WaitForAll(); }

    // Runs task->Execute() on a new thread. Returns false on failure, and leaves `task` with the caller.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& task);

    // Call this function before you destroy any object that the tasks use. Keeps handling incoming calls and messages
    // while waiting.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
