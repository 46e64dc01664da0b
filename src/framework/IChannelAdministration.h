// The channels of a DTM.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "platform/ComPtr.h"

class IChannelAdministration
{
public:
    virtual ComPtr<IChannelDictionary> GetChannelDictionary() const = 0;

protected:
    ~IChannelAdministration() = default;
};
