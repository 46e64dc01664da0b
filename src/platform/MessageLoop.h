// The message loop of the current thread. The functions throw ComError if the thread has no ApartmentScope.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Handles COM calls, posted messages and watched file descriptors until Apartment::QuitMessageLoop() is called.
void Run();

void DispatchPendingMessages();

// Another event loop, such as Qt's, must call DispatchPendingMessages() when this file descriptor is readable.
int GetPendingWorkDescriptor();

// Runs the event loop of another library, such as Qt, for up to `timeout`. The function must return as soon as it has
// handled any events. It must also handle COM calls and messages, and must discard user input.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;

// Makes WaitForObjectsPumpingMessages() and PumpMessagesExceptInput() run `loop` on the current thread.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
