// The text type of COM calls. A BSTR knows its length and ends with a NUL; null is a text, too, and the only one that
// differs from the empty one.
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <utility>

using BSTR = char16_t*;

BSTR AllocateBstr(std::u16string_view text);
void FreeBstr(BSTR text) noexcept;
std::size_t BstrLength(BSTR text) noexcept;

// What a method got as its argument; null reads as empty.
inline std::u16string_view View(BSTR text)
{
    return text ? std::u16string_view(text, BstrLength(text)) : std::u16string_view();
}
inline Text ToText(BSTR text) { return Text(View(text)); }

// Owns a BSTR.
class Bstr
{
public:
    Bstr() = default; // Null.
    explicit Bstr(std::u16string_view text) : m_text(AllocateBstr(text)) {}
    Bstr(const Bstr& other) : m_text(other.m_text ? AllocateBstr(other) : nullptr) {}
    Bstr(Bstr&& other) noexcept : m_text(std::exchange(other.m_text, nullptr)) {}
    Bstr& operator=(Bstr other) noexcept
    {
        std::swap(m_text, other.m_text);
        return *this;
    }
    ~Bstr() { FreeBstr(m_text); }

    // Takes over a text that the caller would have had to free.
    static Bstr Adopt(BSTR text)
    {
        Bstr owner;
        owner.m_text = text;
        return owner;
    }

    bool IsNull() const { return !m_text; }
    std::u16string_view View() const { return ::View(m_text); }
    operator std::u16string_view() const { return View(); }

    // As an argument of a call: the callee only reads it.
    BSTR Get() const { return m_text; }

    // For a result: frees what was there, the callee fills it.
    BSTR* Out()
    {
        FreeBstr(std::exchange(m_text, nullptr));
        return &m_text;
    }

    // Hands the text to a caller who frees it.
    BSTR Detach() { return std::exchange(m_text, nullptr); }

private:
    BSTR m_text = nullptr;
};
