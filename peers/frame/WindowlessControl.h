// A simulated DTM user interface without a window. Logs the notifications from the DTM.
#pragma once

#include "peers/frame/Peer.h"

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDtmActiveXControl.h"
#include "fdt/IUpdateUI.h"

#include "platform/ComObject.h"

class WindowlessControl final : public ComObject<IDtmActiveXControl, IUpdateUI>, public Peer
{
public:
    WindowlessControl(std::shared_ptr<CallLog> log, std::u16string_view progId, std::u16string_view invokeId);

    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    HRESULT UpdateUI(std::int32_t notificationCode, VARIANT notificationText) override;

private:
    bool OffersInterface(const GUID& interfaceId) const override { return HasInterface(interfaceId); }

    const Bstr m_progId;
    const Bstr m_invokeId;
    ComPtr<IDTMBaseServices> m_dtm; // Null if the control is not registered.
};

// Returns the start of a notification's log line. To wait for the notification, pass the result to
// Frame::WaitForCall().
Text NotificationLinePrefix(std::u16string_view invokeId, std::int32_t notificationCode,
                            std::u16string_view notificationText = {});

using Notifications = std::vector<std::pair<std::int32_t, Text>>; // Codes and texts.

// Finds the notifications to the control `invokeId` in `logLines`.
Notifications ParseNotifications(std::u16string_view invokeId, std::u16string_view logLines);
