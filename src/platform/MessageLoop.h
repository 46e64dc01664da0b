// The message loop of the calling thread, which must have entered an apartment.
#pragma once

#include <chrono>
#include <functional>

namespace MessageLoop {

// Serves calls, messages and sockets until a quit request (Apartment::Quit) ends it.
void Run();

// Serves what was waiting when it began, and no more: under steady calls it would never end. Never waits.
void DispatchPending();

// Readable while anything waits to be served. A foreign loop watches it and calls DispatchPending.
int Descriptor();

// A foreign loop on this thread, Qt's for instance, lends one function: sleep until either loop has work, `longest` at
// most (0 is a mere look), run that work, and throw keys and clicks away. Pumps and pumping waits then sleep in it. An
// empty function takes it back.
using ForeignLoop = std::function<void(std::chrono::milliseconds longest)>;
void Lend(ForeignLoop loop);

} // namespace MessageLoop
