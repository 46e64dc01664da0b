// Reads the values of a DTM's data set from a stream, and writes them to a stream. Unless noted below, the member
// functions throw CBaseException on failure.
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

    // These functions throw std::runtime_error if the stream fails.
    Text ReadString(); // Returns an empty string at the end of the stream.
    void WriteString(std::u16string_view text);

    // COM objects are not supported.
    Variant ReadVariant();
    void WriteVariant(const VARIANT& value);

    // Call this before the first read, because some frame applications pass a stream that is positioned at its end.
    void FindInitialReadPosition();

    static ComPtr<IStream> CreateMemoryStream() { return MakeMemoryStream(); }

private:
    IStream& GetStreamOrThrow(const SourceLocation& location) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_storedPosition = 0; // The position that RestoreSeekPointer() returns to.
};

// Returns the size in bytes, and moves the position to the end of the stream.
std::uint32_t GetStreamSize(IStream& stream);
