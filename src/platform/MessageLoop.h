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

// A function that the application provides so that its own event loop, such as Qt's, keeps running while the program is
// busy. It must wait up to `timeout`, handle the events of both loops, and drop user input.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;
// Keeps another event loop, such as Qt's, running during WaitForObjectsPumpingMessages(). An empty function removes the
// loop.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
