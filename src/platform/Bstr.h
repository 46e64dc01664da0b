// BSTR is the string type of COM methods. Its length is stored in front of the characters.
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <utility>

using BSTR = char16_t*;

BSTR AllocateBstr(std::u16string_view text);
void FreeBstr(BSTR text) noexcept;
std::size_t BstrLength(BSTR text) noexcept;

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

    // Takes ownership of `text`, so the caller must not free it.
    static Bstr Adopt(BSTR text)
    {
        Bstr owner;
        owner.m_text = text;
        return owner;
    }

    bool IsNull() const { return !m_text; }
    std::u16string_view View() const { return ::View(m_text); }
    operator std::u16string_view() const { return View(); }

    // For input parameters. The called function must not change or free the string.
    BSTR Get() const { return m_text; }

    // For output parameters. Frees the current string first.
    BSTR* Out()
    {
        FreeBstr(std::exchange(m_text, nullptr));
        return &m_text;
    }

    // Gives up ownership, so the caller must free the string.
    BSTR Detach() { return std::exchange(m_text, nullptr); }

private:
    BSTR m_text = nullptr;
};
