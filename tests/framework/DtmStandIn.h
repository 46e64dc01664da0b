// A simplified DTM, together with the frame that it calls, for tests of data sets and documents.
#pragma once

#include "framework/IDTMBaseCallback.h"
#include "framework/channels/IChannelAdministration.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/DeviceType.h"
#include "framework/data/IParameterDocumentOwner.h"
#include "framework/data/PersistenceManager.h"
#include "framework/data/SlaveAddressInfo.h"
#include "framework/data/StringObject.h"
#include "peers/satellites/ChannelDictionary.h"
#include "peers/satellites/MinimalChannel.h"
#include "tests/framework/StandIns.h"

#include <functional>
#include <string>

inline constexpr std::u16string_view c_deviceTypeXml =
    u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
    u"<fdt:VersionInformation name=\"Zorvik KX20 Multiplexer\"/></fdt:DtmDeviceType>";

class DtmStandIn : public StatusStandIn,
                   public NotificationStandIn,
                   public ContainerStandIn,
                   public IDTMBaseCallback,
                   public IChannelAdministration,
                   public IParameterDocumentOwner
{
public:
    DtmStandIn() { manager.SetCallbacks(*this, *this, *this, *this, deviceType); }

    // Initializes the DTM as a frame does after creating it.
    void InitNew()
    {
        deviceType = CDeviceType(c_deviceTypeXml, this);
        Callback_Initialize(deviceType);
    }

    // Returns and clears the recorded calls, such as "lock save 5 unlock ". The numbers are values of DTMStatusEvent.
    std::string TakeCalls() { return std::exchange(calls, {}); }

    // IDTMStatus. The setters mark the data set as modified if the value changes.
    void SetDataSetState(FdtDataSetState value) override
    {
        if (std::exchange(dataSetState, value) != value) manager.SetModified();
    }
    FdtDataSetState GetDataSetState() const override { return dataSetState; }
    void SetIsModifiedInDevice(bool isModified) override
    {
        if (std::exchange(isModifiedInDevice, isModified) != isModified) manager.SetModified();
    }
    bool IsModifiedInDevice() const override { return isModifiedInDevice; }
    DTMState GetState() const override { return state; }
    FdtVersion GetFdtVersion() const override { return fdtVersion; }

    // IDTMNotification and IContainerServices. The DTM uses these functions to call its frame.
    void SignalParameterChanged() override { calls += "changed "; }
    bool SignalSaveRequest() override
    {
        calls += "save ";
        if (onSave) onSave();
        return true;
    }
    bool LockDataSet() override
    {
        calls += "lock ";
        if (const auto hook = std::exchange(onLock, nullptr)) hook();
        return frameAcceptsLockCalls;
    }
    bool UnlockDataSet() override
    {
        calls += "unlock ";
        if (const auto hook = std::exchange(onUnlock, nullptr)) hook();
        return frameAcceptsLockCalls;
    }

    // IDTMBaseCallback
    bool Callback_IsDeviceTypeSupported(const CDeviceType& type) override
    {
        return type.GetVerInfo_Name() == u"Zorvik KX20 Multiplexer";
    }
    void Callback_Initialize(const CDeviceType&) override
    {
        calls += "initialize ";
        manager.RegisterPersistentObject(savedString);
        manager.RegisterPersistentObject(busAddress);
    }
    Text Callback_GetTag() const override { return u"KX20 [0]"; }
    void Callback_FillParameterDocument(CDTMParameterDocument& document) override
    {
        document.SetBusInformation(busAddress);
    }
    void Callback_StatusChanged(DTMStatusEvent item) override
    {
        calls += std::to_string(static_cast<int>(item)) + " ";
        if (onStatusChanged) onStatusChanged();
    }

    // IChannelAdministration
    void AddChannel(std::u16string_view path, std::uint32_t features, std::u16string_view protocols) const
    {
        const auto channel = MakeObject<MinimalChannel>(path, features, protocols);
        channels.As<IEditableChannelDictionary>()->Add(Bstr(path).Get(), channel->Identity());
    }
    void AddChannel(const ComPtr<IUnknown>&, std::u16string_view) override {}
    ComPtr<IFdtChannel> CreateChannel(std::uint32_t, CDTMBase*, IJobHandlerBase*, CChannelCallbackBase*,
                                      std::uint32_t*) override
    {
        return {};
    }
    ComPtr<IChannelDictionary> GetChannelDictionary() const override { return channels; }
    void CallUnnamedDictionaryMethod() override {}

    // IParameterDocumentOwner
    IDTMStatus& GetStatus() override { return *this; }
    IDTMBaseCallback& GetCallback() override { return *this; }
    IChannelAdministration& GetChannelAdministration() override { return *this; }
    CPersistenceManager& GetPersistenceManager() override { return manager; }
    CDeviceType& GetDeviceType() override { return deviceType; }

    std::string calls;
    std::function<void()> onSave, onStatusChanged;
    std::function<void()> onLock, onUnlock; // Run once, at the next lock or unlock request.
    bool frameAcceptsLockCalls = true;      // Returned by LockDataSet() and UnlockDataSet().
    DTMState state = DTMState::Running;
    FdtDataSetState dataSetState = FdtDataSetState::Default;
    bool isModifiedInDevice = false;
    FdtVersion fdtVersion = FdtVersion::V1_2_1;
    ComPtr<IChannelDictionary> channels = MakeObject<ChannelDictionary>();

    CDeviceType deviceType;
    CStringObject savedString;
    CSlaveAddressInfo busAddress;
    CPersistenceManager manager;
};
