#include "common/StringUtilities.h"

#include "platform/Stream.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

static_assert(std::endian::native == std::endian::little, "streams hold little-endian numbers");

namespace {
constexpr std::u16string_view c_whiteSpace = u" \t\r\n";

[[noreturn]] void ThrowStreamError(std::string_view where, HRESULT result)
{
    // Read errors also say "writing". Do not correct this, because users search their logs for this exact message.
    throw std::runtime_error(std::string(where) + ": Failed writing to stream. HRESULT=" + std::to_string(result));
}

void Write(IStream& stream, const void* bytes, std::uint32_t count)
{
    std::uint32_t written = count;
    const HRESULT result = stream.Write(bytes, count, &written);
    if (result != S_OK || written != count)
        ThrowStreamError("CStringUtilities::WriteToStream", result != S_OK ? result : E_FAIL);
}

[[noreturn]] void ThrowReadError(HRESULT result) { ThrowStreamError("CStringUtilities::ReadFromStream", result); }

std::uint32_t Read(IStream& stream, void* bytes, std::uint32_t count)
{
    const StreamReadResult read = ReadBytes(stream, bytes, count);
    if (read.result != S_OK) ThrowReadError(read.result);
    return read.count;
}

std::uint64_t GetRemainingByteCount(IStream& stream)
{
    try {
        return RemainingBytes(stream);
    } catch (const ComError& error) {
        ThrowReadError(error.Result());
    }
}
} // namespace

bool CStringUtilities::Compare(std::u16string_view left, std::u16string_view right, bool ignoreCase)
{
    return ignoreCase ? CompareIgnoringAsciiCase(left, right) == 0 : left == right;
}

Text CStringUtilities::ToLower(std::u16string_view text) { return ::ToLower(text); }

Text CStringUtilities::TrimLeft(std::u16string_view text)
{
    return Text(text.substr(std::min(text.find_first_not_of(c_whiteSpace), text.size())));
}

Text CStringUtilities::TrimRight(std::u16string_view text)
{
    // If the text is blank, find_last_not_of() returns npos, and npos + 1 is 0.
    return Text(text.substr(0, text.find_last_not_of(c_whiteSpace) + 1));
}

Text CStringUtilities::Trim(std::u16string_view text) { return TrimLeft(TrimRight(text)); }

Text CStringUtilities::AfterLastOf(std::u16string_view text, std::u16string_view separators)
{
    return Text(text.substr(text.find_last_of(separators) + 1));
}

Text CStringUtilities::BeforeFirstOf(std::u16string_view text, std::u16string_view separators)
{
    return Text(text.substr(0, text.find_first_of(separators)));
}

Text CStringUtilities::Mid(std::u16string_view text, std::size_t start, std::size_t count)
{
    if (start > text.size() || count > text.size() - start) return {};
    return Text(text.substr(start, count));
}

Text CStringUtilities::Replace(std::u16string_view text, std::u16string_view placeholder, std::u16string_view value)
{
    Text result(text);
    const std::size_t position = text.find(placeholder);
    if (position != text.npos) result.replace(position, placeholder.size(), value);
    return result;
}

bool CStringUtilities::Contains(std::u16string_view text, std::u16string_view part)
{
    return text.find(part) != text.npos;
}

bool CStringUtilities::StartsWith(std::u16string_view text, std::u16string_view part) { return text.starts_with(part); }

bool CStringUtilities::EndsWith(std::u16string_view text, std::u16string_view part) { return text.ends_with(part); }

void CStringUtilities::WriteToStream(std::u16string_view text, IStream* stream)
{
    if (!stream) throw std::invalid_argument("CStringUtilities::WriteToStream: Stream is null");
    const auto count = static_cast<std::uint32_t>(text.size() * sizeof(char16_t));
    Write(*stream, &count, sizeof(count));
    if (count != 0) Write(*stream, text.data(), count);
}

Text CStringUtilities::ReadFromStream(IStream* stream)
{
    if (!stream) throw std::invalid_argument("CStringUtilities::ReadFromStream: Stream is null");
    std::uint32_t count = 0;
    const std::uint32_t read = Read(*stream, &count, sizeof(count));
    if (read == 0) return {}; // Older versions did not save this string, so their data sets end here.
    if (read != sizeof(count) || count % sizeof(char16_t) != 0) ThrowReadError(E_FAIL);
    if (count == 0) return {};
    if (count > GetRemainingByteCount(*stream)) ThrowReadError(E_FAIL);

    Text text(count / sizeof(char16_t), u'\0');
    if (Read(*stream, text.data(), count) != count) ThrowReadError(E_FAIL);
    return text;
}
