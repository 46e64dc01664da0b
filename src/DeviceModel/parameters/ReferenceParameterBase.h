// The base class of parameters that have no value, but refer to other parameters in the same store.
#pragma once

#include "DeviceModel/parameters/ParameterBase.h"

class CReferenceParameterBase : public CParameterBase
{
public:
    void SetTransmitData(std::span<const std::uint8_t>) override { ThrowUnsupported(); }
    std::uint32_t GetTransmitSize() const override { return 0; }
    std::vector<std::uint8_t> GetTransmitData() const override { ThrowUnsupported(); }
    CValueWrapper& GetValueWrapper() const override { ThrowUnsupported(); }
    Text GetEngineeringValue() const override { ThrowUnsupported(); }
    bool SetFromEngineeringValue(std::u16string_view, Text&) override { ThrowUnsupported(); }
    Text GetUnit() const override { ThrowUnsupported(); }

protected:
    using CParameterBase::CParameterBase;

private:
    [[noreturn]] static void ThrowUnsupported(); // Throws std::runtime_error.
};
