// Contains all parameter stores, and forwards IVirtualMemory calls to the store that the calling thread selected.
#pragma once

#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/ParameterBase.h"

#include <atomic>
#include <map>

class CParameters final : public IParameters, public IVirtualMemory
{
public:
    CParameters();
    CParameters(const CParameters&) = delete;
    CParameters& operator=(const CParameters&) = delete;

    bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t storeId) override;
    IVirtualMemory& SelectVirtualMemory(std::uint32_t storeId) override;
    IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& store) override;
    IVirtualMemory* GetActiveVirtualMemory() const override;
    std::uint32_t GetActiveVirtualMemoryID() const override;
    IVirtualMemory& GetVirtualMemory(std::uint32_t storeId) const override;
    std::recursive_mutex* GetLock() const override { return &m_lock; }
    bool WasBeforeImageApplied(std::uint32_t storeId) const;

    // Adds `parameter` to the active store. Construct the parameter with the store that GetActiveVirtualMemory()
    // returns, not with this CParameters object, which may forward calls from other threads to other stores.
    void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) override
    {
        GetActiveStore().AddParameter(std::move(parameter), id);
    }
    bool HasParameter(std::uint32_t id) const override { return GetActiveStore().HasParameter(id); }
    CParameterBase* GetParameter(std::uint32_t id) const override { return GetActiveStore().GetParameter(id); }
    CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const override
    {
        return GetActiveStore().GetPrimitiveParameter(id);
    }
    CNumericParameter& GetNumericParameter(std::uint32_t id) const override
    {
        return GetActiveStore().GetNumericParameter(id);
    }
    CParameterBase* GetParameterAt(std::uint32_t index) const override
    {
        return GetActiveStore().GetParameterAt(index);
    }
    std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const override
    {
        return GetActiveStore().CollectDifferingParameters(other);
    }
    std::vector<std::uint32_t> CollectModifiedParameters() const override
    {
        return GetActiveStore().CollectModifiedParameters();
    }
    std::vector<std::uint32_t> CollectParametersWithObservers() const override
    {
        return GetActiveStore().CollectParametersWithObservers();
    }
    std::vector<std::uint32_t> CollectReadableParameters() const override
    {
        return GetActiveStore().CollectReadableParameters();
    }
    CBinaryBuffer GetBuffer(bool useBeforeImage) const override { return GetActiveStore().GetBuffer(useBeforeImage); }
    void SetBuffer(const CBinaryBuffer& values) override { GetActiveStore().SetBuffer(values); }
    IParameterBufferAdministration& GetBufferAdministration() override
    {
        return GetActiveStore().GetBufferAdministration();
    }
    void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) override
    {
        GetActiveStore().WriteParameterData(id, bytes);
    }
    void OnParameterChanged(std::uint32_t id) override { GetActiveStore().OnParameterChanged(id); }
    void NotifyAllObservers() override { GetActiveStore().NotifyAllObservers(); }
    void SetUIManager(IUIManager* manager) override { GetActiveStore().SetUIManager(manager); }
    IUIManager* GetUIManager() const override { return GetActiveStore().GetUIManager(); }
    void AddUserInterface(Text progId) override { GetActiveStore().AddUserInterface(std::move(progId)); }
    const std::vector<Text>& GetUserInterfaces() const override { return GetActiveStore().GetUserInterfaces(); }
    void NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const override
    {
        GetActiveStore().NotifyUserInterfaces(notificationCode, notificationText);
    }
    const Text& GetName() const override { return GetActiveStore().GetName(); }
    bool IsOnlineMemory() const override { return GetActiveStore().IsOnlineMemory(); }
    void SetParent(IParameters*) override {} // The registry has no parent.
    void SetID(std::uint32_t id) override { GetActiveStore().SetID(id); }
    std::uint32_t GetID() const override { return GetActiveStore().GetID(); }

private:
    LockedValues LockValues() override { return GetActiveStore().LockValues(); }

    // Returns this thread's store, or else the default store. Throws if there is no default store.
    IVirtualMemory& GetActiveStore() const;

    IVirtualMemory& SelectStore(IVirtualMemory& store);

    const std::uint64_t m_registryId; // The key of this registry in t_selectedStores.

    // m_lock does not guard this map, so add all stores before you start other threads.
    std::map<std::uint32_t, IVirtualMemory*> m_stores;

    std::atomic<IVirtualMemory*> m_defaultStore = nullptr; // Used by threads that have not selected a store.
    mutable std::recursive_mutex m_lock;
};
