// The address of a PROFIBUS device, and what its master must know of it.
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
    Text m_masterConfiguration;
    Access m_access;
};
