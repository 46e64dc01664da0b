#include "platform/ComObject.h"

#include "platform/ApartmentQueue.h"

void DisconnectProxies(std::initializer_list<IUnknown*> interfaces)
{
    const std::shared_ptr<ApartmentQueue> apartment = ApartmentQueue::Current();
    if (!apartment) return;
    for (IUnknown* const each : interfaces)
        apartment->RemoveExportedObject(each);
}
