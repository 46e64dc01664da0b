// Reads and writes the values of a data set.
//
// The functions throw CBaseException: NotInitialized if there is no stream, or StreamError if reading or writing fails.
// The detail text of a StreamError is the HRESULT.
#pragma once

#include "platform/Stream.h"
#include "platform/Variant.h"

class SourceLocation;

class CStreamWrapper
{
public:
    explicit CStreamWrapper(ComPtr<IStream> stream) : m_stream(std::move(stream)) {}

    // StoreSeekPointer() remembers the current position, and RestoreSeekPointer() returns to it.
    void StoreSeekPointer();
    void RestoreSeekPointer();

    std::uint32_t ReadDWORD();
    void WriteDWORD(std::uint32_t value);

    // If the stream fails, these functions throw std::runtime_error, not CBaseException. At the end of the stream,
    // ReadString() returns an empty string.
    Text ReadString();
    void WriteString(std::u16string_view text);

    // These functions read and write a value together with its type. COM objects cannot be stored: WriteVariant()
    // accepts only null pointers, and ReadVariant() returns a null pointer for every object in the stream.
    Variant ReadVariant();
    void WriteVariant(const VARIANT& value);

    // Must be called before the first read. Some frames pass a stream whose position is at the end. If so, this
    // function moves it back to the beginning.
    void FindInitialReadPosition();

    static ComPtr<IStream> CreateMemoryStream() { return MakeMemoryStream(); }

private:
    IStream& GetStreamOrThrow(const SourceLocation& location) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_storedPosition = 0; // The position that RestoreSeekPointer() returns to.
};

// Returns the size in bytes. Also moves the position to the end of the stream.
std::uint32_t GetStreamSize(IStream& stream);
