// The COM interfaces for byte streams. A frame passes a stream to a DTM to make the DTM save or load its data.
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

// Creates a stream in memory, which grows when data is written to it. If fewer bytes are left than requested, Read
// returns S_OK and the remaining bytes.
ComPtr<IStream> MakeMemoryStream(std::span<const std::uint8_t> content = {});

// Returns the number of bytes between the current position and the end. Does not change the position. Before you
// allocate memory for a size that was read from the stream, compare the size with this number, because the data may be
// damaged. Throws ComError if the stream does not support Seek.
std::uint64_t RemainingBytes(IStream& stream);

struct StreamReadResult
{
    HRESULT result;
    std::uint32_t count;
};
// Reads `count` bytes, or fewer if the stream runs out of data first. Calls Read as often as necessary, because some
// streams return only a few bytes at a time. At the end of the data, some streams return S_FALSE and others S_OK, so
// check the count, too.
StreamReadResult ReadBytes(IStream& stream, void* bytes, std::uint32_t count);

// Returns the whole content of the stream, from the beginning. Leaves the position at the end.
std::vector<std::uint8_t> ReadAllBytes(IStream& stream);
