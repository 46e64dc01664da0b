// The COM interfaces for byte streams. The frame application uses them to save and load a DTM's data.
#pragma once

#include "platform/ComPtr.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

struct IStream : IUnknown
{
    static constexpr GUID iid = u"0000000C-0000-0000-C000-000000000046"_guid;

    enum Origin : std::uint32_t
    {
        Start,
        Current,
        End
    };

    virtual HRESULT Read(void* bytes, std::uint32_t count, std::uint32_t* read) = 0;
    virtual HRESULT Write(const void* bytes, std::uint32_t count, std::uint32_t* written) = 0;
    virtual HRESULT Seek(std::int64_t offset, std::uint32_t origin, std::uint64_t* position) = 0;
    virtual HRESULT SetSize(std::uint64_t) { return E_NOTIMPL; }
    virtual HRESULT CopyTo(IStream*, std::uint64_t, std::uint64_t*, std::uint64_t*) { return E_NOTIMPL; }
    virtual HRESULT Commit(std::uint32_t) { return E_NOTIMPL; }
    virtual HRESULT Revert() { return E_NOTIMPL; }
    virtual HRESULT LockRegion(std::uint64_t, std::uint64_t, std::uint32_t) { return E_NOTIMPL; }
    virtual HRESULT UnlockRegion(std::uint64_t, std::uint64_t, std::uint32_t) { return E_NOTIMPL; }
    virtual HRESULT Stat(void*, std::uint32_t) { return E_NOTIMPL; }
    virtual HRESULT Clone(IStream**) { return E_NOTIMPL; }

protected:
    ~IStream() = default;
};

struct IPersistStreamInit : IUnknown
{
    static constexpr GUID iid = u"7FD52380-4E07-101B-AE2D-08002B2EC713"_guid;

    virtual HRESULT GetClassID(GUID* id) = 0;
    virtual HRESULT IsDirty() = 0;
    virtual HRESULT Load(IStream* stream) = 0;
    virtual HRESULT Save(IStream* stream, std::int32_t clearDirty) = 0;
    virtual HRESULT GetSizeMax(std::uint64_t* size) = 0;
    virtual HRESULT InitNew() = 0;

protected:
    ~IPersistStreamInit() = default;
};

// Creates a stream in memory that initially contains a copy of `content`.
ComPtr<IStream> MakeMemoryStream(std::span<const std::uint8_t> content = {});

// Returns the number of bytes after the current position. Use this number to check any length that you read from the
// stream before you allocate that much memory.
std::uint64_t RemainingBytes(IStream& stream); // Throws ComError if Seek is not supported.

struct StreamReadResult
{
    HRESULT result;
    std::uint32_t count;
};

// Check the returned count, because some streams return S_OK even if the data ends early.
StreamReadResult ReadBytes(IStream& stream, void* bytes, std::uint32_t count);

// Reads the entire stream, regardless of the current position.
std::vector<std::uint8_t> ReadAllBytes(IStream& stream);
