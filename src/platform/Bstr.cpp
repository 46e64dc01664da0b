#include "platform/Bstr.h"

#include <algorithm>
#include <new>

namespace {
// A BSTR stores its length directly before its first character.
std::size_t* LengthOf(BSTR text) { return reinterpret_cast<std::size_t*>(text) - 1; }
} // namespace

BSTR AllocateBstr(std::u16string_view text)
{
    auto* length =
        static_cast<std::size_t*>(::operator new(sizeof(std::size_t) + (text.size() + 1) * sizeof(char16_t)));
    *length = text.size();
    BSTR copy = reinterpret_cast<BSTR>(length + 1);
    *std::ranges::copy(text, copy).out = u'\0';
    return copy;
}

void FreeBstr(BSTR text) noexcept
{
    if (text) ::operator delete(LengthOf(text));
}

std::size_t BstrLength(BSTR text) noexcept { return text ? *LengthOf(text) : 0; }
