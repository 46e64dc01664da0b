// The base class of all parameters that have a value, such as a number, a string or a date.
#pragma once

#include "DeviceModel/parameters/IParameterAction.h"
#include "DeviceModel/parameters/IParameterObserver.h"
#include "DeviceModel/parameters/ParameterBase.h"
#include "DeviceModel/parameters/UpdaterBase.h"
#include "DeviceModel/parameters/ValueWrapper.h"
#include "framework/base/SourceLocation.h"

#include <optional>

enum class ParameterAccess : std::int32_t
{
    Read,
    Write,
    ReadAndWrite,
    NoCommand,
};

enum class ValueSource : std::int32_t
{
    Initial = 0,

    // The user entered the value. Used only for 8-bit enumerations. For other parameters, user input does not change
    // the ValueSource.
    User = 1,

    Device = 4,
};

class CPrimitiveParameter : public CParameterBase, public IParameterAction
{
public:
    ValueType GetDataType() const { return m_type; }
    CValueWrapper& GetValueWrapper() const override { return *m_valueWrapper; }

    void SetTransmitData(std::span<const std::uint8_t> bytes) override;
    std::uint32_t GetTransmitSize() const override { return m_valueWrapper->GetSize(); }
    std::vector<std::uint8_t> GetTransmitData() const override { return m_valueWrapper->GetData(); }
    ValueSource GetTransmitState() const;

    // Saves the device's value while the user's value is waiting to be sent. Until TakeSavedDeviceValue() is called,
    // new values from the device replace only the saved value, not the user's value.
    void SaveDeviceValue(std::vector<std::uint8_t> value);

    // Returns the saved device value and clears it. If no device value is saved, returns the current value.
    std::vector<std::uint8_t> TakeSavedDeviceValue();

    virtual void SetToDefaultValue() = 0;

    // Both functions return false if there are no observers.
    bool OnValueChanged();   // Call this after the user or a device method sets the value.
    bool OnValueRefreshed(); // Call this after the device sends the value.

    void AddObserver(std::unique_ptr<IParameterObserver> observer) { m_observers.push_back(std::move(observer)); }
    bool HasObservers() const { return !m_observers.empty(); }
    void NotifyObservers() const;

    void SetUpdater(std::unique_ptr<CUpdaterBase> updater) { m_updater = std::move(updater); }
    bool HasUpdater() const { return m_updater != nullptr; }

    // Updates other data that depends on this value. If the update fails, `message` may contain an error text.
    void RunUpdater(Text& message);

    // These functions do not throw: they log exceptions and return false.
    bool ExecutePreEditAction();
    bool ExecutePostEditAction();

    void SetPreEditAction(std::uint32_t methodId, IOperations* operations) override;
    std::uint32_t GetPreEditAction() const override { return m_preEditMethod; }
    void SetPostEditAction(std::uint32_t methodId, IOperations* operations) override;
    std::uint32_t GetPostEditAction() const override { return m_postEditMethod; }
    void SetPreReadAction(std::uint32_t methodId) override { m_preReadMethod = methodId; }
    std::uint32_t GetPreReadAction() const override { return m_preReadMethod; }
    void SetPreWriteAction(std::uint32_t methodId) override { m_preWriteMethod = methodId; }
    std::uint32_t GetPreWriteAction() const override { return m_preWriteMethod; }
    void SetPostReadAction(std::uint32_t methodId) override { m_postReadMethod = methodId; }
    std::uint32_t GetPostReadAction() const override { return m_postReadMethod; }
    void SetPostWriteAction(std::uint32_t methodId) override { m_postWriteMethod = methodId; }
    std::uint32_t GetPostWriteAction() const override { return m_postWriteMethod; }

    void SetHandling(ParameterAccess access) { m_access = access; }
    ParameterAccess GetHandling() const { return m_access; }
    void SetVisible(bool visible) { m_visible = visible; }
    bool IsVisible() const { return m_visible; }

    // Returns true if the user can edit the value. This includes NoCommand parameters: they have no write command, but
    // other commands send their values as arguments.
    bool CanBeEdited() const { return m_visible && m_access != ParameterAccess::Read; }
    bool CanBeWritten() const
    {
        return m_visible && (m_access == ParameterAccess::Write || m_access == ParameterAccess::ReadAndWrite);
    }

    void SetRefreshing(bool isReadPeriodically) { m_isReadPeriodically = isReadPeriodically; }
    bool GetRefreshing() const { return m_isReadPeriodically; }

    // Call SetAvailable(false) if the device rejects a command for this parameter.
    void SetAvailable(bool available);
    bool IsValueAvailable() const;

    // The parameters to read from the device after writing this one.
    bool HasRelatedParameters() const { return !m_relatedParameters.empty(); }
    std::vector<CPrimitiveParameter*>& GetRelatedParameters() { return m_relatedParameters; }

    // Not implemented, because no device needs units yet.
    Text GetUnit() const override { return {}; }
    Text GetUnitKey() const { return {}; }
    bool HasUnitParameter() const { return false; }
    CPrimitiveParameter* GetUnitParameter() const { return nullptr; }

protected:
    CPrimitiveParameter(ValueType type, Text name, IVirtualMemory& store, std::uint32_t id,
                        std::unique_ptr<CValueWrapper> value);

    void SetValueSource(ValueSource source);

private:
    bool ExecuteEditAction(std::uint32_t methodId, const SourceLocation& location);

    const ValueType m_type;
    const std::unique_ptr<CValueWrapper> m_valueWrapper;
    std::vector<std::unique_ptr<IParameterObserver>> m_observers;
    std::unique_ptr<CUpdaterBase> m_updater;
    std::vector<CPrimitiveParameter*> m_relatedParameters;

    std::uint32_t m_preEditMethod = 0;
    std::uint32_t m_postEditMethod = 0;
    std::uint32_t m_preReadMethod = 0;
    std::uint32_t m_preWriteMethod = 0;
    std::uint32_t m_postReadMethod = 0;
    std::uint32_t m_postWriteMethod = 0;
    IOperations* m_operations = nullptr;

    ParameterAccess m_access = ParameterAccess::ReadAndWrite;
    bool m_visible = true;
    bool m_isReadPeriodically = false;

    // The saved device value. Empty unless the user's value is waiting to be sent. Guarded by IParameters::GetLock().
    std::optional<std::vector<std::uint8_t>> m_savedDeviceValue;

    // The members below are guarded by IVirtualMemory::LockValues().
    bool m_isValueAvailable = true;
    ValueSource m_valueSource = ValueSource::Initial;
};
