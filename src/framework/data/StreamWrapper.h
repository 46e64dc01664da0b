// Typed values in a stream. Every operation throws CBaseException: 528 without a stream, 522 with the HRESULT as detail
// if the stream fails or ends too early. Texts alone fail as CStringUtilities does.
#pragma once

#include "platform/Stream.h"
#include "platform/Variant.h"

class SourceLocation;

class CStreamWrapper
{
public:
    explicit CStreamWrapper(ComPtr<IStream> stream) : m_stream(std::move(stream)) {}

    // To try an optional item, and go back if it is not there.
    void StoreSeekPointer();
    void RestoreSeekPointer();

    std::uint32_t ReadDWORD();
    void WriteDWORD(std::uint32_t value);
    Text ReadString();
    void WriteString(std::u16string_view text);

    // A value with its type. Of objects only null can be stored; whatever else a stream holds reads as null.
    Variant ReadVariant();
    void WriteVariant(const VARIANT& value);

    // Some frames hand over a stream that stands at its end: its content is then read from the start.
    void FindInitialReadPosition();

    static ComPtr<IStream> CreateMemoryStream() { return MakeMemoryStream(); }

private:
    IStream& Stream(const SourceLocation& location) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_position = 0; // Where RestoreSeekPointer goes.
};

// The position moves to the end.
std::uint32_t GetStreamSize(IStream& stream);
