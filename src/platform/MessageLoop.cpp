/*
 * Each function looks up the calling thread's ApartmentQueue afresh and forwards to it, so the
 * same function acts on a different queue on each thread.
 */
#include "platform/MessageLoop.h"

#include "platform/ApartmentQueue.h"

namespace MessageLoop {

void Run() { ApartmentQueue::CurrentOrThrow()->RunMessageLoop(); }

void DispatchPendingMessages() { ApartmentQueue::CurrentOrThrow()->DispatchPendingMessages(); }

int GetPendingWorkDescriptor() { return ApartmentQueue::CurrentOrThrow()->GetDescriptorSet().EpollDescriptor(); }

void SetOtherEventLoop(OtherEventLoop loop) { ApartmentQueue::CurrentOrThrow()->SetOtherEventLoop(std::move(loop)); }

} // namespace MessageLoop
