// The basic COM interfaces. Every interface defines its id as `iid`, and its methods as pure virtual functions. Frames
// and other libraries rely on the order of the methods, so never change it.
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
    ~IUnknown() = default; // Only Release may destroy an object.
};

// The base of all dual interfaces. The methods are stubs, because nothing calls methods by name. Keep all four: they
// reserve slots in the virtual function table, so that the methods of derived interfaces are where other libraries
// expect them.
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

// Marks an object as thread-safe. All threads use such an object directly, without a proxy. Its destructor can run on
// any thread, even while that thread holds a lock.
struct IAgileObject : IUnknown
{
    static constexpr GUID iid = u"94EA2B94-E9CC-49E0-C0FF-EE64CA8F5B90"_guid;

protected:
    ~IAgileObject() = default;
};

struct IClassFactory : IUnknown
{
    static constexpr GUID iid = u"00000001-0000-0000-C000-000000000046"_guid;

    virtual HRESULT CreateInstance(IUnknown* outer, const GUID& id, void** object) = 0;
    virtual HRESULT LockServer(std::int32_t lock) = 0;

protected:
    ~IClassFactory() = default;
};
