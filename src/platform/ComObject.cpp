#include "platform/ComObject.h"

#include "platform/ApartmentQueue.h"

void DisconnectFromThreads(std::initializer_list<IUnknown*> interfaces)
{
    const std::shared_ptr<ApartmentQueue> home = ApartmentQueue::Current();
    if (!home) return;
    for (IUnknown* const each : interfaces)
        home->Forget(each);
}
