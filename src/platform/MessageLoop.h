// The message loop of the current thread. The functions throw ComError if the thread has no ApartmentScope.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Handles COM calls, posted messages and watched file descriptors until Apartment::QuitMessageLoop() is called.
void Run();

// Handles the calls and messages that are already queued, but none that arrive later.
void DispatchPendingMessages();

// Returns a file descriptor that another event loop, such as Qt's, can watch. When the descriptor is readable, the
// other loop must call DispatchPendingMessages().
int GetPendingWorkDescriptor();

// A function that runs the event loop of another library, such as Qt, for up to `timeout`. The function must return as
// soon as it has handled any events, so that the caller can check whether to continue waiting. The function must also
// handle COM calls and messages. It must discard user input, so that the user cannot start another action.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;

// Registers the event loop of another library, such as Qt, for the current thread. WaitForObjectsPumpingMessages() and
// PumpMessagesExceptInput() then run this loop, so that the library's events are also handled. Pass an empty function
// to unregister the loop.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
