#include "platform/MessageLoop.h"

#include "platform/ApartmentQueue.h"

namespace MessageLoop {

void Run() { ApartmentQueue::Required()->Run(); }

void DispatchPending() { ApartmentQueue::Required()->DispatchPending(); }

int Descriptor() { return ApartmentQueue::Required()->Descriptors().Descriptor(); }

void SetForeignLoop(ForeignLoop loop) { ApartmentQueue::Required()->SetForeignLoop(std::move(loop)); }

} // namespace MessageLoop
