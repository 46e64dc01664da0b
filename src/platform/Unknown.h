// The basic COM interfaces. Never reorder their methods: frame applications and other libraries call them by position.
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
    ~IUnknown() = default; // Objects are destroyed by Release.
};

// The base class of all dual interfaces. Keep the unused methods, because other libraries call methods by position.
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

// Marks an object that any thread may call directly, without a proxy.
struct IAgileObject : IUnknown
{
    static constexpr GUID iid = u"94EA2B94-E9CC-49E0-C0FF-EE64CA8F5B90"_guid;

protected:
    // Any thread may release the last reference, possibly while holding a mutex. The destructor then runs on that
    // thread, and must not lock the same mutex, because that would cause a deadlock.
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
