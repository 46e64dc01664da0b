// The message loop of the current thread. The thread must have an ApartmentScope.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Handles COM calls, posted messages and watched file descriptors until Apartment::QuitMessageLoop() is called.
void Run();

// Handles the calls and messages that are already queued, without waiting. Leaves new arrivals in the queue, so that
// the function cannot run forever.
void DispatchPendingMessages();

// For an event loop such as Qt's. Whenever this file descriptor is readable, the loop must call
// DispatchPendingMessages().
int GetPendingWorkDescriptor();

// Waits up to `timeout` for events in this message loop or another, such as Qt's, and handles them. Must discard user
// input, because the program is busy.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;
// Keeps another event loop, such as Qt's, running during WaitForObjectsPumpingMessages(). An empty function removes the
// loop.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
