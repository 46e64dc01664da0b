// The interfaces that every object can have. An interface names its id as `iid` and adds pure methods; its slots are
// those of the declaration, so peers can rely on them.
#pragma once

#include "platform/Guid.h"
#include "platform/Result.h"

struct IUnknown
{
    static constexpr GUID iid = u"00000000-0000-0000-C000-000000000046"_guid;

    virtual HRESULT QueryInterface(const GUID& id, void** object) = 0;
    virtual std::uint32_t AddRef() = 0;
    virtual std::uint32_t Release() = 0;

protected:
    ~IUnknown() = default; // Release ends an object, nobody else.
};

// The interfaces of this program are dual, so their own methods begin at slot 7. Nobody calls by name, though.
struct IDispatch : IUnknown
{
    static constexpr GUID iid = u"00020400-0000-0000-C000-000000000046"_guid;

    virtual HRESULT GetTypeInfoCount() { return E_NOTIMPL; }
    virtual HRESULT GetTypeInfo() { return E_NOTIMPL; }
    virtual HRESULT GetIDsOfNames() { return E_NOTIMPL; }
    virtual HRESULT Invoke() { return E_NOTIMPL; }

protected:
    ~IDispatch() = default;
};

// Marks an object that any thread may touch. It crosses threads as itself, not by a proxy, and ends on any thread,
// under whatever locks that holds.
struct IAgile : IUnknown
{
    static constexpr GUID iid = u"94EA2B94-E9CC-49E0-C0FF-EE64CA8F5B90"_guid;

protected:
    ~IAgile() = default;
};

struct IClassFactory : IUnknown
{
    static constexpr GUID iid = u"00000001-0000-0000-C000-000000000046"_guid;

    virtual HRESULT CreateInstance(IUnknown* outer, const GUID& id, void** object) = 0;
    virtual HRESULT LockServer(std::int32_t lock) = 0;

protected:
    ~IClassFactory() = default;
};
