// The message loop of the current thread. The thread must have an ApartmentScope.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Handles COM calls, posted messages and watched file descriptors until Apartment::QuitMessageLoop() is called.
void Run();

// Handles the calls and messages that are already queued, then returns. Anything that arrives in the meantime has to
// wait, or this might never return.
void DispatchPendingMessages();

// For an event loop such as Qt's. Whenever this file descriptor is readable, the loop must call
// DispatchPendingMessages().
int GetPendingWorkDescriptor();

// Keeps another event loop, such as Qt's, running while the program waits. The function must wait up to `timeout` for
// events of either loop and handle them, but discard user input.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;
// Sets the function that keeps another event loop, such as Qt's, running during WaitForObjectsPumpingMessages() and
// PumpMessagesExceptInput(). Pass an empty function to remove it.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
