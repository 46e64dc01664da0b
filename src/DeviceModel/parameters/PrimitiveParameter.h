// The base class of all parameters that have a value, such as a number, a string or a date.
#pragma once

#include "DeviceModel/parameters/IParameterAction.h"
#include "DeviceModel/parameters/IParameterObserver.h"
#include "DeviceModel/parameters/ParameterBase.h"
#include "DeviceModel/parameters/UpdaterBase.h"
#include "DeviceModel/parameters/ValueWrapper.h"
#include "framework/base/SourceLocation.h"

#include <optional>

enum class ParameterHandling : std::int32_t
{
    Read,
    Write,
    ReadAndWrite,
    None,
};

// Tells whether the user has entered the value of a parameter, or the device has sent it.
enum class TransmitState : std::int32_t
{
    Initial = 0,
    Entered = 1, // Set only for 8-bit enumerations.
    Received = 4,
};

class CPrimitiveParameter : public CParameterBase, public IParameterAction
{
public:
    ValueType GetDataType() const { return m_type; }
    CValueWrapper& GetValueWrapper() const override { return *m_valueWrapper; }

    void SetTransmitData(std::span<const std::uint8_t> bytes) override;
    std::uint32_t GetTransmitSize() const override { return m_valueWrapper->GetSize(); }
    std::vector<std::uint8_t> GetTransmitData() const override { return m_valueWrapper->GetData(); }
    TransmitState GetTransmitState() const;

    // If the user enters a value, it is stored immediately, but sent to the device later. In the meantime, the
    // parameter saves the device's value separately, and SetTransmitData updates only this saved value.
    //
    // SaveDeviceValue must be called after the user has entered a value. `value` is the value that the device still
    // has. The call has no effect if a device value has already been saved. TakeSavedDeviceValue returns the saved
    // value and removes it from the parameter, but does not change the value that the user has entered.
    void SaveDeviceValue(std::vector<std::uint8_t> value);
    std::vector<std::uint8_t> TakeSavedDeviceValue();

    virtual void SetToDefaultValue() = 0;

    // Notify the observers and run the updater. Return true if the parameter has observers. OnValueChanged must be
    // called after the user or a device method has changed the value, and OnValueRefreshed after the device has sent
    // the value.
    bool OnValueChanged();
    bool OnValueRefreshed();

    void AddObserver(std::unique_ptr<IParameterObserver> observer) { m_observers.push_back(std::move(observer)); }
    bool HasObservers() const { return !m_observers.empty(); }
    void NotifyObservers() const; // Calls ValueChanged() on all observers.

    void SetUpdater(std::unique_ptr<CUpdaterBase> updater) { m_updater = std::move(updater); }
    bool HasUpdater() const { return m_updater != nullptr; }

    // Runs the updater, if there is one. Ignores its result, because the value is valid even if the update fails.
    void RunUpdater(Text& message);

    // Run the device method that SetPreEditAction or SetPostEditAction has set, if there is one. Return false if the
    // method fails. Exceptions are logged.
    bool ExecutePreEditAction();
    bool ExecutePostEditAction();

    void SetPreEditAction(std::uint32_t method, IOperations* operations) override;
    std::uint32_t GetPreEditAction() const override { return m_preEditMethod; }
    void SetPostEditAction(std::uint32_t method, IOperations* operations) override;
    std::uint32_t GetPostEditAction() const override { return m_postEditMethod; }
    void SetPreReadAction(std::uint32_t method) override { m_preReadMethod = method; }
    std::uint32_t GetPreReadAction() const override { return m_preReadMethod; }
    void SetPreWriteAction(std::uint32_t method) override { m_preWriteMethod = method; }
    std::uint32_t GetPreWriteAction() const override { return m_preWriteMethod; }
    void SetPostReadAction(std::uint32_t method) override { m_postReadMethod = method; }
    std::uint32_t GetPostReadAction() const override { return m_postReadMethod; }
    void SetPostWriteAction(std::uint32_t method) override { m_postWriteMethod = method; }
    std::uint32_t GetPostWriteAction() const override { return m_postWriteMethod; }

    void SetHandling(ParameterHandling handling) { m_handling = handling; }
    ParameterHandling GetHandling() const { return m_handling; }
    void SetVisible(bool visible) { m_visible = visible; }
    bool IsVisible() const { return m_visible; }

    // CanBeEdited also returns true for ParameterHandling::None. No command writes such a parameter, but its value is
    // sent as an argument of other commands.
    bool CanBeEdited() const { return m_visible && m_handling != ParameterHandling::Read; }
    bool CanBeWritten() const
    {
        return m_visible && (m_handling == ParameterHandling::Write || m_handling == ParameterHandling::ReadAndWrite);
    }

    // If true, the online user interface reads the value from the device periodically.
    void SetRefreshing(bool refreshing) { m_refreshing = refreshing; }
    bool GetRefreshing() const { return m_refreshing; }

    // The value becomes unavailable if the device rejects a command that should return it. It becomes available again
    // when the device sends it.
    void SetAvailable(bool available);
    bool IsValueAvailable() const;

    // The parameters that must be read again after this parameter has been written. The multiplexer does not use them.
    bool HasRelatedParameters() const { return !m_relatedParameters.empty(); }
    std::vector<CPrimitiveParameter*>& GetRelatedParameters() { return m_relatedParameters; }

    // Units are not implemented, because no device has needed them so far. A unit can be either a fixed text
    // (GetUnitKey) or the value of another parameter (GetUnitParameter).
    Text GetUnit() const override { return {}; }
    Text GetUnitKey() const { return {}; }
    bool HasUnitParameter() const { return false; }
    CPrimitiveParameter* GetUnitParameter() const { return nullptr; }

protected:
    CPrimitiveParameter(ValueType type, Text name, IVirtualMemory& store, std::uint32_t id,
                        std::unique_ptr<CValueWrapper> value);

    void SetTransmitState(TransmitState state);

private:
    bool ExecuteEditAction(std::uint32_t method, const SourceLocation& location);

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

    ParameterHandling m_handling = ParameterHandling::ReadAndWrite;
    bool m_visible = true;
    bool m_refreshing = false;

    // Contains the device's value while the store contains a value that the user has entered. Guarded by
    // IParameters::GetLock.
    std::optional<std::vector<std::uint8_t>> m_savedDeviceValue;

    // The members below are guarded by the lock of the store. See LockedValues.
    bool m_available = true;
    TransmitState m_transmitState = TransmitState::Initial;
};
