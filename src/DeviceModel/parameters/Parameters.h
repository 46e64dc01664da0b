// The registry is a store, too: whatever it is asked as one goes to the active store of the calling thread. So create
// parameters on a store, never on the registry.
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

    bool AddVirtualMemory(IVirtualMemory& store, std::uint32_t id) override;
    IVirtualMemory& SelectVirtualMemory(std::uint32_t id) override;
    IVirtualMemory& SelectVirtualMemoryByName(const IVirtualMemory& namesake) override;
    IVirtualMemory* GetActiveVirtualMemory() const override;
    std::uint32_t GetActiveVirtualMemoryID() const override;
    IVirtualMemory& GetVirtualMemory(std::uint32_t id) const override;
    std::recursive_mutex* GetLock() const override { return &m_lock; }
    bool WasBeforeImageApplied(std::uint32_t id) const;

    void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) override
    {
        Active().AddParameter(std::move(parameter), id);
    }
    bool HasParameter(std::uint32_t id) const override { return Active().HasParameter(id); }
    CParameterBase* GetParameter(std::uint32_t id) const override { return Active().GetParameter(id); }
    CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const override
    {
        return Active().GetPrimitiveParameter(id);
    }
    CNumericParameter& GetNumericParameter(std::uint32_t id) const override { return Active().GetNumericParameter(id); }
    CParameterBase* GetParameterAt(std::uint32_t index) const override { return Active().GetParameterAt(index); }
    std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const override
    {
        return Active().CollectDifferingParameters(other);
    }
    std::vector<std::uint32_t> CollectModifiedParameters() const override
    {
        return Active().CollectModifiedParameters();
    }
    std::vector<std::uint32_t> CollectParametersWithObservers() const override
    {
        return Active().CollectParametersWithObservers();
    }
    std::vector<std::uint32_t> CollectReadableParameters() const override
    {
        return Active().CollectReadableParameters();
    }
    CBinaryBuffer GetBuffer(bool beforeImage) const override { return Active().GetBuffer(beforeImage); }
    void SetBuffer(const CBinaryBuffer& values) override { Active().SetBuffer(values); }
    IParameterBufferAdministration& GetBufferAdministration() override { return Active().GetBufferAdministration(); }
    void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) override
    {
        Active().WriteParameterData(id, bytes);
    }
    void OnParameterChanged(std::uint32_t id) override { Active().OnParameterChanged(id); }
    void NotifyAllObservers() override { Active().NotifyAllObservers(); }
    void SetUIManager(IUIManager* manager) override { Active().SetUIManager(manager); }
    IUIManager* GetUIManager() const override { return Active().GetUIManager(); }
    void AddUserInterface(Text progId) override { Active().AddUserInterface(std::move(progId)); }
    const std::vector<Text>& GetUserInterfaces() const override { return Active().GetUserInterfaces(); }
    void NotifyUserInterfaces(std::int32_t code, std::u16string_view text) const override
    {
        Active().NotifyUserInterfaces(code, text);
    }
    const Text& GetName() const override { return Active().GetName(); }
    bool IsOnlineMemory() const override { return Active().IsOnlineMemory(); }
    void SetParent(IParameters*) override {} // It has none.
    void SetID(std::uint32_t id) override { Active().SetID(id); }
    std::uint32_t GetID() const override { return Active().GetID(); }

private:
    LockedValues LockValues() override { return Active().LockValues(); }
    IVirtualMemory& Active() const; // Throws before the first selection.
    IVirtualMemory& Select(IVirtualMemory& store);

    const std::uint64_t m_number;                      // Threads remember their choice by it.
    std::map<std::uint32_t, IVirtualMemory*> m_stores; // Complete before other threads come.
    std::atomic<IVirtualMemory*> m_first = nullptr;    // That was selected.
    mutable std::recursive_mutex m_lock;
};
