// Runs pieces of work, each on a thread of its own, so that the caller returns at once.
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

    // False for null and if no thread can be had; the object then stays with the caller.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& object);

    // The work uses what its starter uses: whoever ends waits for it first, and serves calls and messages meanwhile.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards the threads.
    std::list<Thread> m_threads;
};
