// Reads and writes the values of a data set.
//
// All functions throw CBaseException (NotInitialized) if there is no stream. If the stream fails, ReadString and
// WriteString throw std::runtime_error. All other functions throw CBaseException (StreamError), with the HRESULT as
// detail text. At the end of the stream, ReadString returns an empty string, and the other functions that read throw.
#pragma once

#include "platform/Stream.h"
#include "platform/Variant.h"

class SourceLocation;

class CStreamWrapper
{
public:
    explicit CStreamWrapper(ComPtr<IStream> stream) : m_stream(std::move(stream)) {}

    // StoreSeekPointer remembers the current position, and RestoreSeekPointer returns to it. Use them to go back if the
    // stream does not contain what you expected.
    void StoreSeekPointer();
    void RestoreSeekPointer();

    std::uint32_t ReadDWORD();
    void WriteDWORD(std::uint32_t value);
    Text ReadString();
    void WriteString(std::u16string_view text);

    // These functions read and write a value together with its type. COM objects cannot be stored: WriteVariant accepts
    // only null pointers, and ReadVariant returns a null pointer for every object in the stream.
    Variant ReadVariant();
    void WriteVariant(const VARIANT& value);

    // Must be called before the first read. Moves a stream that is at its end back to the beginning, because some
    // frames pass such a stream.
    void FindInitialReadPosition();

    static ComPtr<IStream> CreateMemoryStream() { return MakeMemoryStream(); }

private:
    IStream& GetStreamOrThrow(const SourceLocation& location) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_storedPosition = 0; // The position that RestoreSeekPointer returns to.
};

// Returns the size in bytes. Also moves the position to the end of the stream.
std::uint32_t GetStreamSize(IStream& stream);
