// Validators that accept numbers from `minimum` to `maximum`, inclusive.
#pragma once

#include "ui/framework/controls/IValidator.h"

#include <cstdint>

class CTextProvider;

// Accepts integers. If `divisor` is greater than 0, the integer must be a multiple of `divisor`.
template <typename T>
class IntegerRangeValidator final : public IValidator
{
public:
    IntegerRangeValidator(T minimum, T maximum, const CTextProvider* texts)
        : IntegerRangeValidator(minimum, maximum, 0, texts)
    {
    }
    IntegerRangeValidator(T minimum, T maximum, T divisor, const CTextProvider* texts)
        : m_texts(texts),
          m_minimum(minimum),
          m_maximum(maximum),
          m_divisor(divisor)
    {
    }

    bool Validate(const VARIANT& value) override;
    Text GetErrorMessage() const override { return m_lastErrorMessage; }

private:
    const CTextProvider* const m_texts; // If null, the error messages are empty.
    Text m_lastErrorMessage;
    const T m_minimum;
    const T m_maximum;
    const T m_divisor;
};
using CValidatorNumericRange = IntegerRangeValidator<std::int64_t>;
using CValidatorNumericRangeUnsigned = IntegerRangeValidator<std::uint64_t>;

class CValidatorNumericRange_double final : public IValidator
{
public:
    CValidatorNumericRange_double(double minimum, double maximum, const CTextProvider* texts)
        : m_minimum(minimum),
          m_maximum(maximum),
          m_texts(texts)
    {
    }

    bool Validate(const VARIANT& value) override;
    Text GetErrorMessage() const override { return m_lastErrorMessage; }

private:
    const double m_minimum;
    const double m_maximum;
    Text m_lastErrorMessage;
    const CTextProvider* const m_texts; // If null, the error messages are empty.
};
