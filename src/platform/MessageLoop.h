// The message loop of the current thread. These functions throw ComError unless an ApartmentScope has given the thread
// a queue for COM calls.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Handles COM calls, posted messages and watched file descriptors until Apartment::QuitMessageLoop() is called.
void Run();

// Handles only the calls and messages that are already queued, so that the function returns even if new ones keep
// arriving.
void DispatchPendingMessages();

// Returns a file descriptor that another event loop, such as Qt's, can watch. Whenever the descriptor is readable, that
// loop must call DispatchPendingMessages().
int GetPendingWorkDescriptor();

// Waits up to `timeout` for events of another event loop, such as Qt's, and handles them. The function must also handle
// the thread's COM calls and messages, and must discard user input.
using OtherEventLoop = std::function<void(std::chrono::milliseconds timeout)>;
// WaitForObjectsPumpingMessages() and PumpMessagesExceptInput() call `loop` to keep the other event loop running. Pass
// an empty function to remove `loop`.
void SetOtherEventLoop(OtherEventLoop loop);

} // namespace MessageLoop
