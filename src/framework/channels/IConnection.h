// A child DTM's connection to one of this DTM's channels.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "framework/communication/IOptimizable.h"
#include "platform/ComPtr.h"

class IConnection : public IOptimizable
{
public:
    virtual ~IConnection() = default;

    // Returns the child DTM's callback for responses, or null. Use the pointer only on the calling thread.
    virtual ComPtr<IFdtCommunicationEvents> GetCommunicationEvents() const = 0;

    // Returns the string that identifies the connection in the child DTM's requests.
    virtual Text GetCommunicationReference() const = 0;

    // Named values that are kept for as long as the connection exists. GetProperty() returns an empty string if the
    // value has not been set.
    virtual void SetProperty(std::u16string_view name, std::u16string_view value) = 0;
    virtual Text GetProperty(std::u16string_view name) const = 0;
};
