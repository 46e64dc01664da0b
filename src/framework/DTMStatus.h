// Stores the status of a DTM, and notifies the open user interfaces of changes.
#pragma once

#include "framework/DTMStateMachine.h"
#include "framework/IDTMStatus.h"
#include "framework/frame/FdtVersionExtender.h"

#include <array>
#include <atomic>
#include <mutex>

class CPersistenceManager;
class IDTMBaseCallback;
class IDTMNotification;
class IUIManager;
enum class DTMStatusEvent : std::int32_t;

// Tells the open user interfaces that a value has changed, by sending a document such as <DTMInfo state='Online' />.
void SendDTMInfoToUserInterfaces(IUIManager& userInterfaces, std::u16string_view attribute, std::u16string_view value);

class DTMStatus final : public IDTMStatus
{
public:
    DTMStatus(IDTMBaseCallback& callback, CPersistenceManager& persistence, IUIManager& userInterfaces,
              IDTMNotification& notification)
        : m_callback(callback),
          m_persistence(persistence),
          m_userInterfaces(userInterfaces),
          m_notification(notification)
    {
    }

    CDTMStateMachine& GetStateMachine() { return m_stateMachine; }
    CFdtVersionExtenderBase& GetFdtVersionExtender() const { return *m_fdtVersionExtender; }

    void SetFdtVersion(FdtVersion version); // An unknown version is treated as 1.2.
    void SetSystemTag(std::u16string_view systemTag) { StoreUnderLock(m_systemTag, systemTag); }

    // `localeId` is a Windows locale id, such as "1031".
    void SetLanguageText(std::u16string_view localeId) { StoreUnderLock(m_language, localeId); }

    // Returns false if notifications for `event` are disabled.
    bool NotifyStatusChange(DTMStatusEvent event) const;
    bool IsStatusNotificationEnabled(DTMStatusEvent event) const
    {
        return m_isNotificationEnabled[static_cast<std::size_t>(event)];
    }

    void SetState(DTMState state, bool force, const Text& reason) override;
    void ChangeState(DTMState state) override { m_stateMachine.ChangeState(state); }
    void NotifyStateChange(DTMState oldState, DTMState state, const Text& reason) override;
    void SetDataSetState(FdtDataSetState state) override;
    void SetIsCommunicating(bool isCommunicating) override;
    DTMState GetState() const override { return m_stateMachine.GetState(); }
    FdtDataSetState GetDataSetState() const override { return m_dataSetState; }

    void VerifyOutgoingCondition(DTMOutgoingCondition outgoingCall) const override;
    void VerifyCondition(DTMCondition incomingCall) const override;
    bool IsBusy() const override { return m_isBusy; }
    void SetBusy(bool isBusy) override { m_isBusy = isBusy; }

    Text GetTag() const override;
    Text GetSystemTag() const override { return ReadUnderLock(m_systemTag); }
    Text GetVersionInfo() const override;

    bool IsPrivateDialogEnabled() const override { return m_isPrivateDialogEnabled; }
    void CanOpenPrivateDialog(bool isEnabled) override;

    FdtVersion GetFdtVersion() const override { return GetFdtVersionExtender().GetFdtVersion(); }
    Text GetSystemGuiLabel() const override { return ReadUnderLock(m_systemGuiLabel); }
    void SetSystemGuiLabel(std::u16string_view label) override;

    void SetIsModifiedInDevice(bool isModified) override;
    bool IsModifiedInDevice() const override { return m_isModifiedInDevice; }
    Text GetLanguage() const override { return ReadUnderLock(m_language); }

private:
    Text ReadUnderLock(const Text& member) const;
    void StoreUnderLock(Text& member, std::u16string_view value);

    IDTMBaseCallback& m_callback;
    CPersistenceManager& m_persistence;
    IUIManager& m_userInterfaces;
    IDTMNotification& m_notification;

    CDTMStateMachine m_stateMachine;
    std::atomic<FdtDataSetState> m_dataSetState = FdtDataSetState::Default;
    std::atomic<bool> m_isCommunicating = false;
    std::atomic<bool> m_isBusy = false;
    std::atomic<bool> m_isPrivateDialogEnabled = false;
    std::atomic<bool> m_isModifiedInDevice = false;

    // True for each DTMStatusEvent that this class passes on to the DTM. Currently none.
    const std::array<bool, 7> m_isNotificationEnabled{};

    CFdtVersionExtender_1_2 m_extender_1_2{*this};
    CFdtVersionExtender_1_2_1 m_extender_1_2_1{*this};
    std::atomic<CFdtVersionExtenderBase*> m_fdtVersionExtender = &m_extender_1_2;

    mutable std::mutex m_mutex; // Guards the members below.
    Text m_systemTag;
    Text m_systemGuiLabel;
    Text m_language;
};
