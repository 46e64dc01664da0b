// The message loop of the current thread. The thread must have an ApartmentScope.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Handles calls, posted messages and readable file descriptors until Apartment::QuitMessageLoop is called.
void Run();

// Handles the calls and messages that are already queued, without waiting. Leaves any that arrive in the meantime in
// the queue, otherwise this function might never return.
void DispatchPendingMessages();

// Returns a file descriptor that is readable while calls or messages are queued. If the thread runs another event loop,
// such as Qt's, that loop must watch the descriptor and call DispatchPendingMessages whenever it is readable.
int GetPendingWorkDescriptor();

// Registers a function that runs the thread's other event loop, such as Qt's. WaitForObjectsPumpingMessages and similar
// functions call it while they wait, so that both event loops keep running. An empty function removes the registration.
//
// The function must wait up to `timeout` for an event in either loop, handle the pending events of both loops, and
// return. It must discard keyboard and mouse input.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
