// The message loop of the current thread. The thread must have an ApartmentScope.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Handles calls, posted messages and readable file descriptors until Apartment::QuitMessageLoop is called.
void Run();

// Handles the calls and messages that are already queued, without waiting. Leaves new arrivals in the queue, so that
// the function cannot run forever.
void DispatchPendingMessages();

// Returns a descriptor that is readable while calls or messages are queued. An event loop such as Qt's must watch it
// and call DispatchPendingMessages.
int GetPendingWorkDescriptor();

// Waits up to `timeout` for events in this message loop or another, such as Qt's, and handles them. Must discard user
// input, because the program is busy.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;
// WaitForObjectsPumpingMessages will call `loop` while waiting, so that an event loop such as Qt's keeps running. Pass
// an empty function to undo this.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
