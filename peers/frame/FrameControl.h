// A window of a DTM in the frame, without anything to see: it registers with the DTM, logs the updates that it gets,
// and unregisters when it is closed. Without IUpdateUI (TurnOff) it gets none.
#pragma once

#include "peers/frame/Peer.h"

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDtmActiveXControl.h"
#include "fdt/IUpdateUI.h"

#include "platform/ComObject.h"

class FrameControl final : public ComObject<IDtmActiveXControl, IUpdateUI>, public Peer
{
public:
    FrameControl(std::shared_ptr<CallLog> log, std::u16string_view progId, std::u16string_view invokeId);

    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    HRESULT UpdateUI(std::int32_t code, VARIANT data) override;

private:
    bool Offers(const GUID& interfaceId) const override { return Has(interfaceId); }

    const Bstr m_progId;
    const Bstr m_invokeId;
    ComPtr<IDTMBaseServices> m_dtm; // While it is registered there.
};

// The log's line of a notification (DtmNotification.h) that a control gets, without its end: for CallLog::WaitFor.
Text NotificationLine(std::u16string_view control, std::int32_t code, std::u16string_view text = {});

// What a control was notified of, out of the lines of the log.
using Notifications = std::vector<std::pair<std::int32_t, Text>>;
Notifications ReadNotifications(std::u16string_view control, std::u16string_view lines);
