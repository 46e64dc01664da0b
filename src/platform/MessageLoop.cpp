#include "platform/MessageLoop.h"

#include "platform/ApartmentQueue.h"

namespace MessageLoop {

void Run() { ApartmentQueue::CurrentOrThrow()->RunMessageLoop(); }

void DispatchPendingMessages() { ApartmentQueue::CurrentOrThrow()->DispatchPendingMessages(); }

int Descriptor() { return ApartmentQueue::CurrentOrThrow()->Descriptors().Descriptor(); }

void SetForeignLoop(ForeignLoop loop) { ApartmentQueue::CurrentOrThrow()->SetForeignLoop(std::move(loop)); }

} // namespace MessageLoop
