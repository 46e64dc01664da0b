// Reads and writes the values of a data set. Unless noted below, the functions throw CBaseException (NotInitialized or
// StreamError) on failure.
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

    // These functions throw std::runtime_error if the stream fails. At the end of the stream, ReadString() returns an
    // empty string.
    Text ReadString();
    void WriteString(std::u16string_view text);

    // The type is stored with the value. COM objects are not supported: WriteVariant() throws an exception, and
    // ReadVariant() returns a null pointer if the stream contains one.
    Variant ReadVariant();
    void WriteVariant(const VARIANT& value);

    // Call this before the first read. Some frames pass a stream that is positioned at the end, and this moves it back
    // to the start.
    void FindInitialReadPosition();

    static ComPtr<IStream> CreateMemoryStream() { return MakeMemoryStream(); }

private:
    IStream& GetStreamOrThrow(const SourceLocation& location) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_storedPosition = 0; // Set by StoreSeekPointer(), so that RestoreSeekPointer() can go back to it.
};

// Returns the size in bytes, and moves the position to the end of the stream.
std::uint32_t GetStreamSize(IStream& stream);
