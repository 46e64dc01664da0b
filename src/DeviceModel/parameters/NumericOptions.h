// The display format, the allowed ranges and the scaling of a numeric parameter.
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <limits>
#include <vector>

class IVirtualMemory;

// A range of allowed values, including both limits. Applies to stored values, not to the scaled values that users see.
struct CNumericRange
{
    static constexpr double unlimited = std::numeric_limits<double>::max();

    double lower = -unlimited;
    double upper = unlimited;

    bool operator==(const CNumericRange&) const = default;
    bool IsInRange(double value) const { return lower <= value && value <= upper; }
};

class CNumericOptions
{
public:
    explicit CNumericOptions(IVirtualMemory& store) : m_store(store) {}

    // A printf-like format, such as "0x%04x". FormatAsInteger() and FormatAsReal() convert this format to lowercase.
    void SetFormat(Text format);
    Text GetFormat() const;
    Text FormatAsInteger(double value, bool isSigned) const;
    Text FormatAsReal(double value) const;

    void SetEditFormat(Text format) { m_editFormat = std::move(format); }
    const Text& GetEditFormat() const { return m_editFormat; }

    // A value must be in one of these ranges. Without ranges, all values are allowed.
    std::vector<CNumericRange>& GetRanges() { return m_ranges; }
    const std::vector<CNumericRange>& GetRanges() const { return m_ranges; }

    // The user sees the scaled value: stored value * factor + offset.
    void SetScalingFactor(double factor) { m_scalingFactor = factor; }
    double GetScalingFactor() const { return m_scalingFactor; }
    void SetOffset(double offset) { m_scalingOffset = offset; }
    double GetOffset() const { return m_scalingOffset; }

private:
    IVirtualMemory& m_store;
    mutable Text m_displayFormat; // Guarded by IVirtualMemory::LockValues().
    Text m_editFormat;
    std::vector<CNumericRange> m_ranges;
    double m_scalingFactor = 1;
    double m_scalingOffset = 0;
};
