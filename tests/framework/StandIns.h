// A DTM that does nothing, for tests that need one but look elsewhere. What they look at they override.
#pragma once

#include "framework/IDTMNotification.h"
#include "framework/IDTMStatus.h"

class StatusStandIn : public IDTMStatus
{
public:
    virtual ~StatusStandIn() = default;
    void SetDataSetState(FdtDataSetState) override {}
    DTMState GetState() const override { return DTMState::Running; }
    FdtDataSetState GetDataSetState() const override { return FdtDataSetState::Default; }
    Text GetTag() const override { return u"TAG1"; }
    FdtVersion GetFdtVersion() const override { return FdtVersion::V1_2_1; }
    void SetIsModifiedInDevice(bool) override {}
    bool IsModifiedInDevice() const override { return false; }
};

class NotificationStandIn : public IDTMNotification
{
public:
    virtual ~NotificationStandIn() = default;
    void SignalParameterChanged() override {}
    bool SignalSaveRequest() override { return true; }
    void SignalProgress(std::u16string_view, std::int16_t, bool) override {}
};
