// The functions that every library with COM classes exports. The CMake function dtm_com_library() adds this file.
#include "platform/ComServer.h"

#include "platform/ClassRegistry.h"
#include "platform/Library.h"

#include <algorithm>
#include <atomic>

namespace {

std::atomic<int> s_serverLocks = 0;

class ClassFactory final : public ComObject<IClassFactory>
{
public:
    explicit ClassFactory(const ComClass& comClass) : m_class(comClass) {}

    HRESULT CreateInstance(IUnknown* outer, const GUID& id, void** object) override
    {
        if (!object) return E_POINTER;
        *object = nullptr;
        if (outer) return CLASS_E_NOAGGREGATION;
        try {
            return m_class.create()->QueryInterface(id, object);
        } catch (...) {
            return ResultOfCurrentException();
        }
    }

    HRESULT LockServer(std::int32_t lock) override
    {
        s_serverLocks += lock ? 1 : -1;
        return S_OK;
    }

private:
    const ComClass& m_class;
};

} // namespace

extern "C" HRESULT DllGetClassObject(const GUID& classId, const GUID& interfaceId, void** object)
try {
    if (!object) return E_POINTER;
    *object = nullptr;
    const std::span<const ComClass> classes = ComClasses();
    const auto found = std::ranges::find(classes, classId, &ComClass::id);
    if (found == classes.end()) return CLASS_E_CLASSNOTAVAILABLE;
    return MakeObject<ClassFactory>(*found)->QueryInterface(interfaceId, object);
} catch (...) {
    return ResultOfCurrentException();
}

extern "C" HRESULT DllCanUnloadNow() { return ModuleLock::IsInUse() || s_serverLocks > 0 ? S_FALSE : S_OK; }

extern "C" HRESULT DllRegisterServer()
{
    try {
        for (const ComClass& each : ComClasses()) {
            RegisteredClass entry{
                each.id, each.description, each.progId, each.versionedProgId, GetLibraryPath(&s_serverLocks), {}};
            for (const NamedValue& value : each.additionalValues)
                entry.additionalValues.emplace(value.name, value.value);
            ClassRegistry::Register(entry);
        }
        return S_OK;
    } catch (...) {
        return ResultOfCurrentException();
    }
}

extern "C" HRESULT DllUnregisterServer()
{
    try {
        for (const ComClass& each : ComClasses())
            ClassRegistry::Unregister(each.id);
        return S_OK;
    } catch (...) {
        return ResultOfCurrentException();
    }
}
