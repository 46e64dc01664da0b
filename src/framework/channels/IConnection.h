// A connection between a child DTM and one of the DTM's channels.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "framework/communication/IOptimizable.h"
#include "platform/ComPtr.h"

class IConnection : public IOptimizable
{
public:
    virtual ~IConnection() = default;

    // Returns the interface through which the child DTM receives responses. The pointer may only be used on the calling
    // thread. It may be null.
    virtual ComPtr<IFdtCommunicationEvents> GetCommunicationEvents() const = 0;

    // Returns the string that identifies the connection in all requests of the child DTM.
    virtual Text GetCommunicationReference() const = 0;

    // The properties are named values that the DTM stores with the connection. GetProperty returns an empty string if
    // the property has not been set.
    virtual void SetProperty(std::u16string_view name, std::u16string_view value) = 0;
    virtual Text GetProperty(std::u16string_view name) const = 0;
};
