// A parameter with a value of its own.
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

enum class TransmitState : std::int32_t
{
    Initial = 0,
    Entered = 1, // Set for 8-bit enumerations only.
    Received = 4,
};

class CPrimitiveParameter : public CParameterBase, public IParameterAction
{
public:
    ValueType GetDataType() const { return m_type; }
    CValueWrapper& GetValueWrapper() const override { return *m_value; }

    void SetTransmitData(std::span<const std::uint8_t> bytes) override;
    std::uint32_t GetTransmitSize() const override { return m_value->GetSize(); }
    std::vector<std::uint8_t> GetTransmitData() const override { return m_value->GetData(); }
    TransmitState GetTransmitState() const;

    // While the user's value waits to be sent, what the device answers goes to the one below it.
    void CoverDeviceValue(std::vector<std::uint8_t> value); // Unless one is covered already.
    std::vector<std::uint8_t> UncoverDeviceValue();         // Answers it. The user's value stays where it is.

    virtual void SetToDefaultValue() = 0;

    // The two events of a value. They run the observers, then the updater, and answer whether there are observers.
    bool OnValueChanged();
    bool OnValueRefreshed();

    void AddObserver(std::unique_ptr<IParameterObserver> observer) { m_observers.push_back(std::move(observer)); }
    bool HasObservers() const { return !m_observers.empty(); }
    void NotifyObservers() const; // Of a change.

    void SetUpdater(std::unique_ptr<CUpdaterBase> updater) { m_updater = std::move(updater); }
    bool HasUpdater() const { return m_updater != nullptr; }
    void RunUpdater(Text& message); // A failed update does not make the value a bad one.

    // Run the edit actions. A failure is logged, and the answer is false.
    bool ExecutePreEditAction();
    bool ExecutePostEditAction();

    void SetPreEditAction(std::uint32_t method, IOperations* host) override;
    std::uint32_t GetPreEditAction() const override { return m_preEdit; }
    void SetPostEditAction(std::uint32_t method, IOperations* host) override;
    std::uint32_t GetPostEditAction() const override { return m_postEdit; }
    void SetPreReadAction(std::uint32_t method) override { m_preRead = method; }
    std::uint32_t GetPreReadAction() const override { return m_preRead; }
    void SetPreWriteAction(std::uint32_t method) override { m_preWrite = method; }
    std::uint32_t GetPreWriteAction() const override { return m_preWrite; }
    void SetPostReadAction(std::uint32_t method) override { m_postRead = method; }
    std::uint32_t GetPostReadAction() const override { return m_postRead; }
    void SetPostWriteAction(std::uint32_t method) override { m_postWrite = method; }
    std::uint32_t GetPostWriteAction() const override { return m_postWrite; }

    void SetHandling(ParameterHandling handling) { m_handling = handling; }
    ParameterHandling GetHandling() const { return m_handling; }
    void SetVisible(bool visible) { m_visible = visible; }
    bool IsVisible() const { return m_visible; }
    bool CanBeEntered() const { return m_visible && m_handling != ParameterHandling::Read; } // Also for a request.
    bool CanBeWritten() const
    {
        return m_visible && (m_handling == ParameterHandling::Write || m_handling == ParameterHandling::ReadAndWrite);
    }
    void SetRefreshing(bool refreshing) { m_refreshing = refreshing; } // User interfaces read it again and again.
    bool GetRefreshing() const { return m_refreshing; }

    // False once the device has reported that it has no value.
    void SetAvailable(bool available);
    bool IsValueAvailable() const;

    // Those to read again after this one was written. The multiplexer has none.
    bool HasRelatedParameters() const { return !m_related.empty(); }
    std::vector<CPrimitiveParameter*>& GetRelatedParameters() { return m_related; }

    // No device so far gives its values a unit, by a text or by a parameter.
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
    const std::unique_ptr<CValueWrapper> m_value;
    std::vector<std::unique_ptr<IParameterObserver>> m_observers;
    std::unique_ptr<CUpdaterBase> m_updater;
    std::vector<CPrimitiveParameter*> m_related;

    std::uint32_t m_preEdit = 0;
    std::uint32_t m_postEdit = 0;
    std::uint32_t m_preRead = 0;
    std::uint32_t m_preWrite = 0;
    std::uint32_t m_postRead = 0;
    std::uint32_t m_postWrite = 0;
    IOperations* m_host = nullptr;

    ParameterHandling m_handling = ParameterHandling::ReadAndWrite;
    bool m_visible = true;
    bool m_refreshing = false;

    std::optional<std::vector<std::uint8_t>> m_deviceValue; // If it is covered. Guarded by the lock of the stores.

    // Guarded by the store's values.
    bool m_available = true;
    TransmitState m_transmitState = TransmitState::Initial;
};
