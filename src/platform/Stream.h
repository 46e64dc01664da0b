// Byte streams, as a frame hands them to a DTM that saves or loads its data.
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
    virtual HRESULT Seek(std::int64_t move, std::uint32_t origin, std::uint64_t* position) = 0;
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

// A stream in memory that grows as it is written. At its end a read answers S_OK and what there was.
ComPtr<IStream> MakeMemoryStream(std::span<const std::uint8_t> content = {});

// What a stream still holds from its position on; the position stays. Counts that come from a stream are compared with
// it before anything is allocated. Throws ComError for a stream that cannot seek.
std::uint64_t RemainingBytes(IStream& stream);

// Reads as much as there is, `count` at most, however small the pieces that the stream gives. Foreign streams may
// answer S_FALSE at their end, so the result and the number of bytes are told apart.
struct StreamRead
{
    HRESULT result;
    std::uint32_t count;
};
StreamRead ReadBytes(IStream& stream, void* bytes, std::uint32_t count);

// The whole content from the start on; the position moves to the end.
std::vector<std::uint8_t> ReadWhole(IStream& stream);
