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

// A callback that runs another library's event loop, such as Qt's. The callback must wait for events for at most
// `timeout`. As soon as events arrive, it must handle them and return. It must also handle COM calls and messages, and
// must discard user input.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;

// Sets the other event loop for the current thread. When WaitForObjectsPumpingMessages() and PumpMessagesExceptInput()
// are called on this thread, they run `loop` to handle events.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
