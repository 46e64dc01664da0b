// The labels and masks of the check boxes for a bit field.
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <cstdint>
#include <vector>

// Defines a check box for a single bit.
struct CBit
{
    Text label;

    // The index of the bit, from 0 (lowest) to 31. For any other index, GetMask() returns 0.
    std::int32_t bit = -1;

    std::uint32_t GetMask() const { return bit >= 0 && bit < 32 ? 1u << bit : 0; }
};

// A check box that sets or clears all the bits in `mask`.
struct CBitEnumerator
{
    Text label;
    Text toolTip;
    std::uint32_t mask = 0xFFFFFFFF;

    std::uint32_t GetMask() const { return mask; }
};

template <typename Entry>
class CheckBoxEntries
{
public:
    void Add(const Entry& entry) { m_entries.push_back(entry); }
    int GetCount() const { return static_cast<int>(m_entries.size()); }
    void Clear() { m_entries.clear(); }

    // Returns a default-constructed entry if `index` is out of range.
    const Entry& GetAt(int index) const
    {
        static const Entry none;
        return index >= 0 && index < GetCount() ? m_entries[static_cast<std::size_t>(index)] : none;
    }

    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<Entry> m_entries;
};
using CBitCollection = CheckBoxEntries<CBit>;
using CBitEnumeratorCollection = CheckBoxEntries<CBitEnumerator>;
