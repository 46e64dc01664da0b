// How a number is shown and entered, and what it may be.
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <limits>
#include <vector>

class IVirtualMemory;

// Both limits belong to it. They are those of the stored value, not of the scaled one that users see.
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

    // Printf-like, such as "0x%04X". Showing a value turns the display format to lower case.
    void SetFormat(Text format);
    Text GetFormat() const;
    Text ShowInteger(double value, bool isSigned) const;
    Text ShowReal(double value) const;

    void SetEditFormat(Text format) { m_editFormat = std::move(format); }
    const Text& GetEditFormat() const { return m_editFormat; }

    // A value must lie in one of them. Without any it is free.
    std::vector<CNumericRange>& Ranges() { return m_ranges; }
    const std::vector<CNumericRange>& Ranges() const { return m_ranges; }

    // The user sees: stored value * factor + offset.
    void SetScalingFactor(double factor) { m_scalingFactor = factor; }
    double GetScalingFactor() const { return m_scalingFactor; }
    void SetOffset(double offset) { m_offset = offset; }
    double GetOffset() const { return m_offset; }

private:
    IVirtualMemory& m_store;
    mutable Text m_format; // Guarded by the store's values.
    Text m_editFormat;
    std::vector<CNumericRange> m_ranges;
    double m_scalingFactor = 1;
    double m_offset = 0;
};
