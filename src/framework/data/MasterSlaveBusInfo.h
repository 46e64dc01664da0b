// The bus address of a PROFIBUS device, and the configuration data that the bus master needs for this device.
#pragma once

#include "framework/data/BusInformation.h"

class CMasterSlaveBusInfo final : public CBusInformation
{
public:
    void Parse(std::u16string_view xml) override;
    Text BuildXML() const override;
    bool IsEqual(const CBusInformation& other) const override;
    std::unique_ptr<CBusInformation> Clone() const override;

private:
    Text m_busAddress;
    Text m_busMasterConfiguration;
    AccessRights m_accessRights;
};
