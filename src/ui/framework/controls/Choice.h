// An option in a drop-down list or in a group of radio buttons.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class CChoice
{
public:
    explicit CChoice(bool isEmpty) : m_isEmpty(isEmpty) {} // An empty choice means "nothing selected".
    explicit CChoice(std::u16string_view caption, std::u16string_view tag = {}, std::int32_t value = 0)
        : m_caption(caption),
          m_tag(tag),
          m_applicationValue(value)
    {
    }

    bool IsEmpty() const { return m_isEmpty; }
    const Text& GetCaption() const { return m_caption; } // The text that the user sees.
    const Text& GetTag() const { return m_tag; }         // The value that the control sends.

    // A number that applications can use for their own purposes. The controls ignore this number.
    std::int32_t GetValue() const { return m_applicationValue; }
    void SetCaption(std::u16string_view caption) { m_caption = caption; }
    void SetTag(std::u16string_view tag) { m_tag = tag; }

    friend bool operator==(const CChoice& left, const CChoice& right)
    {
        return left.m_tag == right.m_tag && left.m_caption == right.m_caption;
    }

private:
    Text m_caption;
    Text m_tag;
    bool m_isEmpty = false;
    std::int32_t m_applicationValue = 0;
};
