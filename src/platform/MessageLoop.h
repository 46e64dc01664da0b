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

// Called repeatedly while the program waits, to keep an event loop such as Qt's running. The function must wait up to
// `timeout` for events of that event loop or of this thread's message loop, and process them, but discard user input.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;
// Sets the function that keeps Qt's (or another) event loop running during WaitForObjectsPumpingMessages(). Pass an
// empty function to clear it.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
