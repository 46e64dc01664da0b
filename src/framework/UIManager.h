// The open user interfaces of a DTM.
#pragma once

#include "framework/IUIManager.h"
#include "platform/ComPtr.h"

class IContainerServices;
class IDTMNotification;

class CUIManager final : public IUIManager
{
public:
    void Initialize(IContainerServices&, IDTMNotification&) {}

    void RegisterActiveXControl(std::u16string_view, std::u16string_view, const ComPtr<IDispatch>&) {}
    void UnregisterActiveXControl(std::u16string_view) {}
    bool CloseRequest(std::u16string_view) { return false; }
    bool HasOpenControls() const { return false; }

    void NotifyControl(std::u16string_view, std::int32_t, std::u16string_view) override {}
    void NotifyAllControls(std::int32_t, std::u16string_view) override {}

    // Once, from PrepareToRelease or, if the frame simply lets go of the DTM, at its end. Later calls only wait for
    // the threads of close requests: nothing that they use may go before.
    void Terminate() {}
};
