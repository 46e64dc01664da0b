#include "platform/MessageLoop.h"

#include "platform/ApartmentQueue.h"

namespace MessageLoop {

void Run() { ApartmentQueue::Required()->Run(); }

void DispatchPending() { ApartmentQueue::Required()->DispatchPending(); }

int Descriptor() { return ApartmentQueue::Required()->Descriptors().Descriptor(); }

void Lend(ForeignLoop loop) { ApartmentQueue::Required()->Lend(std::move(loop)); }

} // namespace MessageLoop
