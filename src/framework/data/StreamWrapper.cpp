#include "framework/data/StreamWrapper.h"

#include "common/StringUtilities.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "platform/Numbers.h"

namespace {
constexpr std::uint32_t c_maximumTextSize = 0x100000; // In bytes.
constexpr std::uint32_t c_classIdSize = 16;           // In bytes.

// Returns the stored size of a value in bytes, or 0 if the type is stored as text.
std::uint32_t GetStoredSize(VARTYPE type)
{
    switch (type) {
    case VT_I1:
    case VT_UI1:
        return 1;
    case VT_I2:
    case VT_BOOL:
    case VT_UI2:
        return 2;
    case VT_I4:
    case VT_R4:
    case VT_ERROR:
    case VT_UI4:
    case VT_INT:
    case VT_UINT:
        return 4;
    case VT_R8:
    case VT_CY:
    case VT_DATE:
    case VT_I8:
    case VT_UI8:
        return 8;
    default:
        return 0;
    }
}

bool IsObject(VARTYPE type) { return type == VT_UNKNOWN || type == VT_DISPATCH; }

void CheckStreamResult(HRESULT result, const SourceLocation& location)
{
    if (result != S_OK) throw CBaseException(location, BaseErrorCode::StreamError, NumberToText(result));
}

// These helper functions throw ComError. ReadVariant() and WriteVariant() convert ComError to CBaseException.

void Write(IStream& stream, const void* bytes, std::uint32_t count)
{
    std::uint32_t written = count;
    ThrowIfFailed(stream.Write(bytes, count, &written));
    if (written != count) throw ComError(E_FAIL);
}

void Read(IStream& stream, void* bytes, std::uint32_t count)
{
    const StreamReadResult read = ReadBytes(stream, bytes, count);
    ThrowIfFailed(read.result);
    if (read.result != S_OK || read.count != count) throw ComError(E_FAIL);
}

void WriteText(IStream& stream, const VARIANT& value)
{
    if (value.vt == VT_BSTR && !value.bstr) {
        constexpr std::uint32_t c_null = 0;
        return Write(stream, &c_null, sizeof(c_null));
    }
    const Text text = VariantToText(value);
    const auto count = static_cast<std::uint32_t>((text.size() + 1) * sizeof(char16_t)); // Includes the terminator.
    if (text.size() >= c_maximumTextSize / sizeof(char16_t))
        throw ComError(E_FAIL); // ReadText() rejects longer strings.
    Write(stream, &count, sizeof(count));
    Write(stream, text.c_str(), count);
}

Variant ReadText(IStream& stream, VARTYPE type)
{
    std::uint32_t count = 0;
    Read(stream, &count, sizeof(count));
    if (count == 0 && type == VT_BSTR) return Variant::ZeroOrNull(VT_BSTR);
    if (count % sizeof(char16_t) != 0 || count > c_maximumTextSize) throw ComError(E_FAIL);

    Text text(count / sizeof(char16_t), u'\0');
    Read(stream, text.data(), count);
    if (!text.empty()) text.pop_back();
    return VariantFromText(type, text);
}

// Only null pointers can be stored. They are written as an all-zero class id.
void WriteObject(IStream& stream, const VARIANT& value)
{
    if (value.unknown) throw ComError(E_NOINTERFACE);
    constexpr std::uint8_t c_noClass[c_classIdSize] = {};
    Write(stream, c_noClass, sizeof(c_noClass));
}

// Skips the stored class id and returns a null pointer. Never create the COM object: a data set that has been tampered
// with could choose which code runs.
Variant ReadObject(IStream& stream, VARTYPE type)
{
    std::uint8_t classId[c_classIdSize];
    Read(stream, classId, sizeof(classId));
    return Variant::ZeroOrNull(type);
}
} // namespace

IStream& CStreamWrapper::GetStreamOrThrow(const SourceLocation& location) const
{
    if (!m_stream) throw CBaseException(location, BaseErrorCode::NotInitialized);
    return *m_stream;
}

void CStreamWrapper::StoreSeekPointer()
{
    constexpr auto here = u"CStreamWrapper::StoreSeekPointer";
    CheckStreamResult(GetStreamOrThrow(here).Seek(0, IStream::Current, &m_storedPosition), here);
}

void CStreamWrapper::RestoreSeekPointer()
{
    constexpr auto here = u"CStreamWrapper::RestoreSeekPointer";
    CheckStreamResult(GetStreamOrThrow(here).Seek(static_cast<std::int64_t>(m_storedPosition), IStream::Start, nullptr),
                      here);
}

std::uint32_t CStreamWrapper::ReadDWORD()
{
    constexpr auto here = u"CStreamWrapper::ReadDWORD";
    std::uint32_t value = 0;
    const StreamReadResult read = ReadBytes(GetStreamOrThrow(here), &value, sizeof(value));
    CheckStreamResult(read.result, here);
    if (read.count != sizeof(value)) CheckStreamResult(E_FAIL, here);
    return value;
}

void CStreamWrapper::WriteDWORD(std::uint32_t value)
{
    constexpr auto here = u"CStreamWrapper::WriteDWORD";
    std::uint32_t written = sizeof(value);
    CheckStreamResult(GetStreamOrThrow(here).Write(&value, sizeof(value), &written), here);
    if (written != sizeof(value)) CheckStreamResult(E_FAIL, here);
}

Text CStreamWrapper::ReadString()
{
    GetStreamOrThrow(u"CStreamWrapper::ReadString");
    return CStringUtilities::ReadFromStream(m_stream.Get());
}

void CStreamWrapper::WriteString(std::u16string_view text)
{
    GetStreamOrThrow(u"CStreamWrapper::WriteString");
    CStringUtilities::WriteToStream(text, m_stream.Get());
}

Variant CStreamWrapper::ReadVariant()
{
    constexpr auto here = u"CStreamWrapper::ReadVariant";
    IStream& stream = GetStreamOrThrow(here);
    try {
        VARTYPE type = VT_EMPTY;
        Read(stream, &type, sizeof(type));
        if (IsObject(type)) return ReadObject(stream, type);
        const std::uint32_t size = GetStoredSize(type);
        if (size == 0) return ReadText(stream, type);
        VARIANT value = Variant::ZeroOrNull(type).Get();
        // All numeric members of VARIANT share the same memory, so `i8` works for every numeric type.
        Read(stream, &value.i8, size);
        return Variant::Adopt(value);
    } catch (const ComError& error) {
        throw CBaseException(here, BaseErrorCode::StreamError, NumberToText(error.Result()));
    }
}

void CStreamWrapper::WriteVariant(const VARIANT& value)
{
    constexpr auto here = u"CStreamWrapper::WriteVariant";
    IStream& stream = GetStreamOrThrow(here);
    try {
        Write(stream, &value.vt, sizeof(value.vt));
        if (IsObject(value.vt)) return WriteObject(stream, value);
        const std::uint32_t size = GetStoredSize(value.vt);
        if (size == 0) return WriteText(stream, value);
        Write(stream, &value.i8, size);
    } catch (const ComError& error) {
        throw CBaseException(here, BaseErrorCode::StreamError, NumberToText(error.Result()));
    }
}

void CStreamWrapper::FindInitialReadPosition()
{
    constexpr auto here = u"CStreamWrapper::FindInitialReadPosition";
    IStream& stream = GetStreamOrThrow(here);
    std::uint64_t position = 0;
    CheckStreamResult(stream.Seek(0, IStream::Current, &position), here);
    if (position == 0) return;

    GetLogger().Log(LogLevel::Warning, {}, here, u"Stream pointer is not 0!");
    std::uint64_t end = 0;
    CheckStreamResult(stream.Seek(0, IStream::End, &end), here);
    if (position == end) {
        GetLogger().Log(LogLevel::Warning, {}, here, u"Stream pointer was at the end of the stream. Set pointer to 0!");
        CheckStreamResult(stream.Seek(0, IStream::Start, nullptr), here);
        return;
    }
    m_storedPosition = position;
    RestoreSeekPointer();
}

std::uint32_t GetStreamSize(IStream& stream)
{
    std::uint64_t end = 0;
    ThrowIfFailed(stream.Seek(0, IStream::End, &end));
    return static_cast<std::uint32_t>(end);
}
