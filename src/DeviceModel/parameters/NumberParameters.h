// The integer and real number parameters that CParameterFactory creates, one class for each data type.
#pragma once

#include "DeviceModel/parameters/NumberValueWrappers.h"
#include "DeviceModel/parameters/NumericParameter.h"

#include <cmath>

// Connects CNumericParameter, which works with double, to a wrapper that fixes the stored type and
// its limits. StoreValue() checks and converts a double before it is stored, while the conversion
// operator and the assignment operator go straight to the wrapper.
template <typename Wrapper>
class CNumberParameter : public CNumericParameter
{
public:
    using Value = typename Wrapper::Value;

    // CIndexParameter passes its own `type` here to reuse the wrapper of a plain number. The
    // braces around the limits make the compiler reject a limit that double can't represent
    // exactly.
    CNumberParameter(Text name, IVirtualMemory& store, std::uint32_t id, ValueType type = Wrapper::type)
        : CNumericParameter(type, {double{Wrapper::lowest}, double{Wrapper::highest}}, std::move(name), store, id,
                            std::make_unique<Wrapper>(store, id))
    {
    }

    // Reading or assigning the parameter as a number skips the range check and the scaling.
    operator Value() const { return GetTypedWrapper().Get(); }
    CNumberParameter& operator=(Value value)
    {
        GetTypedWrapper().Set(value);
        return *this;
    }

private:
    // The cast is valid because the constructor always creates a Wrapper.
    Wrapper& GetTypedWrapper() const { return static_cast<Wrapper&>(GetValueWrapper()); }

    bool StoreValue(double value) override
    {
        if constexpr (std::integral<Value>) {
            // Truncating first means that the fraction can't push a value over the limit: with a
            // highest value of 255, 255.9 is stored as 255, but 256 is refused. The negated
            // comparison also refuses NaN, for which both comparisons are false.
            value = std::trunc(value);
            if (!(value >= Wrapper::lowest && value <= Wrapper::highest)) return false;
        } else if (!std::isfinite(static_cast<Value>(value))) {
            // The check looks at the converted value, because a finite double can become infinite
            // in a narrower type, such as 1e300 in a float.
            return false;
        }
        *this = static_cast<Value>(value);
        return true;
    }
};

using CUInt8Parameter = CNumberParameter<CUInt8ValueWrapper>;
using CUInt16Parameter = CNumberParameter<CUInt16ValueWrapper>;
using CUInt24Parameter = CNumberParameter<CUInt24ValueWrapper>;
using CUInt32Parameter = CNumberParameter<CUInt32ValueWrapper>;
using CInt8Parameter = CNumberParameter<CInt8ValueWrapper>;
using CInt16Parameter = CNumberParameter<CInt16ValueWrapper>;
using CInt24Parameter = CNumberParameter<CInt24ValueWrapper>;
using CInt32Parameter = CNumberParameter<CInt32ValueWrapper>;
using CFloatParameter = CNumberParameter<CFloatValueWrapper>;
using CDoubleParameter = CNumberParameter<CDoubleValueWrapper>;
