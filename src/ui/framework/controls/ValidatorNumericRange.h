// Numbers within limits, which belong to the range. Without texts a refused value has no message.
#pragma once

#include "ui/framework/controls/IValidator.h"

#include <cstdint>

class CTextProvider;

// Whole numbers. With a step above 0 only its multiples are good, counted from 0.
template <typename T>
class WholeNumberRange final : public IValidator
{
public:
    WholeNumberRange(T minimum, T maximum, const CTextProvider* texts) : WholeNumberRange(minimum, maximum, 0, texts) {}
    WholeNumberRange(T minimum, T maximum, T step, const CTextProvider* texts)
        : m_texts(texts),
          m_minimum(minimum),
          m_maximum(maximum),
          m_step(step)
    {
    }

    bool Validate(const VARIANT& value) override;
    Text GetErrorMessage() const override { return m_message; }

private:
    const CTextProvider* const m_texts;
    Text m_message;
    const T m_minimum;
    const T m_maximum;
    const T m_step;
};
using CValidatorNumericRange = WholeNumberRange<std::int64_t>;
using CValidatorNumericRangeUnsigned = WholeNumberRange<std::uint64_t>;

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
    Text GetErrorMessage() const override { return m_message; }

private:
    const double m_minimum;
    const double m_maximum;
    Text m_message;
    const CTextProvider* const m_texts;
};
