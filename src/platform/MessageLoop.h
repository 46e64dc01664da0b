// The message loop of the current thread. The thread must have an ApartmentScope.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Serves calls, posted messages and readable file descriptors until Apartment::QuitMessageLoop is called.
void Run();

// Serves everything that is queued when the function is called, without waiting. Calls and messages that arrive later
// stay queued, because the function might otherwise never return.
void DispatchPendingMessages();

// Returns a file descriptor that is readable while there is something to serve. If the thread runs another event loop,
// that loop must watch the descriptor and call DispatchPendingMessages whenever it is readable.
int Descriptor();

// If this thread also runs another event loop, such as the event loop of Qt, pass a function that runs that loop.
// WaitForObjectsPumpingMessages and similar functions call it while they wait, so that both loops keep running.
//
// The function must wait until one of the two loops has work, do that work, and discard keyboard and mouse input. It
// must return after `timeout` at the latest, and must not wait if `timeout` is 0. To remove the other loop, pass an
// empty function.
using ForeignLoop = std::function<void(std::chrono::milliseconds timeout)>;
void SetForeignLoop(ForeignLoop loop);

} // namespace MessageLoop
