// A child DTM's connection to one of this DTM's channels.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "framework/communication/IOptimizable.h"
#include "platform/ComPtr.h"

class IConnection : public IOptimizable
{
public:
    virtual ~IConnection() = default;

    // Returns the interface that receives responses for the child DTM, or null if there is none. Use the pointer only
    // on the thread that called this function.
    virtual ComPtr<IFdtCommunicationEvents> GetCommunicationEvents() const = 0;

    // Returns the string that identifies the connection in the child DTM's requests.
    virtual Text GetCommunicationReference() const = 0;

    // Named values that the DTM stores with the connection. GetProperty() returns an empty string if the property has
    // not been set.
    virtual void SetProperty(std::u16string_view name, std::u16string_view value) = 0;
    virtual Text GetProperty(std::u16string_view name) const = 0;
};
