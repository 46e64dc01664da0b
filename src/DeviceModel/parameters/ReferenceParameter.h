// A parameter without a value of its own: it refers to others of its store. Whoever asks it for a value gets an
// exception.
#pragma once

#include "DeviceModel/parameters/ParameterBase.h"

class CReferenceParameter : public CParameterBase
{
public:
    void SetTransmitData(std::span<const std::uint8_t>) override { Refuse(); }
    std::uint32_t GetTransmitSize() const override { return 0; }
    std::vector<std::uint8_t> GetTransmitData() const override { Refuse(); }
    CValueWrapper& GetValueWrapper() const override { Refuse(); }
    Text GetEngineeringValue() const override { Refuse(); }
    bool SetFromEngineeringValue(std::u16string_view, Text&) override { Refuse(); }
    Text GetUnit() const override { Refuse(); }

protected:
    using CParameterBase::CParameterBase;

private:
    [[noreturn]] static void Refuse();
};
