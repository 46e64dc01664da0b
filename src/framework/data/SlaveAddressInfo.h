// The polling address of a HART device.
#pragma once

#include "framework/data/BusInformation.h"

class CSlaveAddressInfo final : public CBusInformation
{
public:
    void SetSlaveAddress(std::int32_t address);
    std::uint8_t GetSlaveAddress() const; // Throws CBaseException if the address has not been set.

    void Parse(std::u16string_view xml) override;
    Text BuildXML() const override;
    bool IsEqual(const CBusInformation& other) const override;
    std::unique_ptr<CBusInformation> Clone() const override;

private:
    Text m_slaveAddress;
    AccessRights m_accessRights;
};
