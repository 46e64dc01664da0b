/*
 * Holds the parameters of one memory in a map by id, together with a byte buffer for their values
 * and, once one has been created, a second buffer called the before image. The object plays two
 * roles: callers use it as the memory, and parameters use it as the administration of their
 * buffer, which is why GetBufferAdministration() returns the object itself. Parameters take the
 * value mutex through LockValues() before they touch shared state. The registry and the UI manager
 * are plain pointers that stay null until they are set.
 */
#pragma once

#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/IVirtualMemory.h"

#include <map>
#include <optional>

class ICommonServices;

class CVirtualMemory : public IVirtualMemory, public IParameterBufferAdministration
{
public:
    CVirtualMemory(ICommonServices& services, Text name, bool isOnline);
    // Copying is forbidden, and with it moving, because GetBufferAdministration() hands out a
    // reference to this very object.
    CVirtualMemory(const CVirtualMemory&) = delete;
    CVirtualMemory& operator=(const CVirtualMemory&) = delete;
    ~CVirtualMemory() override;

    // Takes ownership. If the id is already in use, the old parameter moves to
    // m_replacedParameters, so a pointer obtained earlier stays valid but is no longer what a
    // lookup by id finds.
    void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) override;
    bool HasParameter(std::uint32_t id) const override { return m_parameters.contains(id); }
    CParameterBase* GetParameter(std::uint32_t id) const override;
    // A reference cannot express "not found", so unlike GetParameter() there is no null result to
    // test for.
    CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const override;
    CNumericParameter& GetNumericParameter(std::uint32_t id) const override;
    // Takes a position, not an id. Ids are map keys and need not be consecutive.
    CParameterBase* GetParameterAt(std::uint32_t index) const override;

    std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const override;
    std::vector<std::uint32_t> CollectModifiedParameters() const override;
    std::vector<std::uint32_t> CollectParametersWithObservers() const override;
    std::vector<std::uint32_t> CollectReadableParameters() const override;

    CBinaryBuffer GetBuffer(bool useBeforeImage) const override;
    void SetBuffer(const CBinaryBuffer& values) override;
    IParameterBufferAdministration& GetBufferAdministration() override { return *this; }
    void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) override;

    void OnParameterChanged(std::uint32_t id) override;
    void NotifyAllObservers() override;

    // The manager is not owned, so it must stay alive for as long as this pointer is in use.
    void SetUIManager(IUIManager* manager) override { m_uiManager = manager; }
    IUIManager* GetUIManager() const override { return m_uiManager; }
    // Entries keep the order of the calls, and a ProgID that is added twice is listed twice.
    void AddUserInterface(Text progId) override { m_userInterfaceProgIds.push_back(std::move(progId)); }
    const std::vector<Text>& GetUserInterfaces() const override { return m_userInterfaceProgIds; }
    void NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const override;

    const Text& GetName() const override { return m_name; }
    bool IsOnlineMemory() const override { return m_isOnline; }
    void SetParent(IParameters* registry) override { m_registry = registry; }
    void SetID(std::uint32_t id) override { m_id = id; }
    std::uint32_t GetID() const override { return m_id; }
    // The returned mutex is recursive, so it cannot be m_mutex, which is a plain std::mutex.
    std::recursive_mutex* GetLock() const override;

    void CreateBeforeImage() override;
    bool RefreshBeforeImage() override;
    bool ApplyBeforeImage() override;
    bool ApplyParameter(std::uint32_t id) override;
    bool DiffersFromBeforeImage() const override;
    void CopyBufferTo(CBinaryBuffer& target) const override;
    void CopyBufferFrom(const CBinaryBuffer& source) override;
    bool WasBeforeImageApplied() const override;
    void ResetBeforeImageApplied() override;

private:
    // m_mutex is not recursive: a thread that still holds the returned lock must not ask for it
    // again.
    LockedValues LockValues() override;
    template <typename Condition>
    std::vector<std::uint32_t> CollectParameterIds(Condition condition) const;

    ICommonServices& m_services;
    const Text m_name;
    const bool m_isOnline;
    IParameters* m_registry = nullptr;
    std::uint32_t m_id = 0;
    IUIManager* m_uiManager = nullptr;
    std::vector<Text> m_userInterfaceProgIds;

    // Guards the next three members and the state of each parameter. Parameters lock this mutex with LockValues().
    mutable std::mutex m_mutex;
    CBinaryBuffer m_valueBuffer;
    // No value means that there is no before image, which is not the same as an image of zero
    // bytes.
    std::optional<CBinaryBuffer> m_beforeImage;
    bool m_wasBeforeImageApplied = false;

    // Must be declared after m_valueBuffer, because observers may read values while the parameters are being destroyed.
    std::map<std::uint32_t, std::unique_ptr<CParameterBase>> m_parameters;

    // Replaced parameters are not destroyed, because other code may still use them.
    std::vector<std::unique_ptr<CParameterBase>> m_replacedParameters;

    // The number of AddParameter() calls, including those that replaced a parameter.
    std::uint32_t m_addedParameterCount = 0;
};
