// An open connection of a child to one of the DTM's channels.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "framework/communication/IOptimizable.h"
#include "platform/ComPtr.h"

class IConnection : public IOptimizable
{
public:
    virtual ~IConnection() = default;

    virtual ComPtr<IFdtCommunicationEvents> GetCommunicationEvents() const = 0; // For the calling thread; may be null.
    virtual Text GetCommunicationReference() const = 0;

    // Whatever the DTM wants to remember of it. Empty for an unknown name.
    virtual void SetProperty(std::u16string_view name, std::u16string_view value) = 0;
    virtual Text GetProperty(std::u16string_view name) const = 0;
};
