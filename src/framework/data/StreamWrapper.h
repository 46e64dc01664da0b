// Reads and writes the values of a data set. Throws CBaseException (NotInitialized or StreamError) on failure, unless a
// comment says otherwise.
#pragma once

#include "platform/Stream.h"
#include "platform/Variant.h"

class SourceLocation;

class CStreamWrapper
{
public:
    explicit CStreamWrapper(ComPtr<IStream> stream) : m_stream(std::move(stream)) {}

    void StoreSeekPointer();
    void RestoreSeekPointer();

    std::uint32_t ReadDWORD();
    void WriteDWORD(std::uint32_t value);

    // If the stream fails, these functions throw std::runtime_error, not CBaseException. At the end of the stream,
    // ReadString() returns an empty string.
    Text ReadString();
    void WriteString(std::u16string_view text);

    // Stores the type along with the value. COM objects cannot be stored: WriteVariant() throws, and ReadVariant()
    // returns a null pointer for them.
    Variant ReadVariant();
    void WriteVariant(const VARIANT& value);

    // Must be called before the first read, because some frames pass a stream whose position is at the end.
    void FindInitialReadPosition();

    static ComPtr<IStream> CreateMemoryStream() { return MakeMemoryStream(); }

private:
    IStream& GetStreamOrThrow(const SourceLocation& location) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_storedPosition = 0; // The position that RestoreSeekPointer() returns to.
};

// Returns the size in bytes, and moves the position to the end of the stream.
std::uint32_t GetStreamSize(IStream& stream);
