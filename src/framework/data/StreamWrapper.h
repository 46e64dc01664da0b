// Reads and writes typed values. All functions throw CBaseException if there is no stream (NotInitialized), or if the
// stream fails or ends too early (StreamError, with the HRESULT as detail text). ReadString and WriteString are
// different: if the stream fails, they throw std::runtime_error, and at the end of the stream, ReadString returns an
// empty string.
#pragma once

#include "platform/Stream.h"
#include "platform/Variant.h"

class SourceLocation;

class CStreamWrapper
{
public:
    explicit CStreamWrapper(ComPtr<IStream> stream) : m_stream(std::move(stream)) {}

    // StoreSeekPointer stores the current position, and RestoreSeekPointer returns to it. Use these functions to read
    // an item that may be missing.
    void StoreSeekPointer();
    void RestoreSeekPointer();

    std::uint32_t ReadDWORD();
    void WriteDWORD(std::uint32_t value);
    Text ReadString();
    void WriteString(std::u16string_view text);

    // These functions read and write a value together with its type. Objects cannot be stored: WriteVariant accepts
    // only null objects, and ReadVariant returns null for every object.
    Variant ReadVariant();
    void WriteVariant(const VARIANT& value);

    // Must be called before the first read. If the stream is at its end, moves to the beginning, because some frames
    // pass a stream in this state.
    void FindInitialReadPosition();

    static ComPtr<IStream> CreateMemoryStream() { return MakeMemoryStream(); }

private:
    IStream& RequireStream(const SourceLocation& location) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_position = 0; // The position that StoreSeekPointer has stored.
};

// Returns the size in bytes. Moves the position to the end of the stream.
std::uint32_t GetStreamSize(IStream& stream);
