#include "peers/frame/WindowlessControl.h"

#include "platform/Numbers.h"

WindowlessControl::WindowlessControl(std::shared_ptr<CallLog> log, std::u16string_view progId,
                                     std::u16string_view invokeId)
    : Peer(std::move(log), invokeId),
      m_progId(progId),
      m_invokeId(invokeId)
{
}

HRESULT WindowlessControl::Init(BSTR, BSTR, IDtm* dtm, VARIANT_BOOL* result)
try {
    m_dtm = ComPtr<IDtm>(dtm).As<IDTMBaseServices>();
    return m_dtm->RegisterActiveXControl(m_progId.Get(), m_invokeId.Get(), DispatchInterface(), VARIANT_FALSE, result);
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT WindowlessControl::PrepareToRelease(VARIANT_BOOL* result)
try {
    const ComPtr<IDTMBaseServices> dtm = std::move(m_dtm);
    return dtm->UnregisterActiveXControl(m_invokeId.Get(), VARIANT_FALSE, result);
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT WindowlessControl::UpdateUI(std::int32_t notificationCode, VARIANT notificationText)
{
    if (notificationText.vt != VT_BSTR) return DISP_E_TYPEMISMATCH;
    return HandleCall(u"UpdateUI", {notificationCode, notificationText.bstr});
}

Text NotificationLinePrefix(std::u16string_view invokeId, std::int32_t notificationCode,
                            std::u16string_view notificationText)
{
    return Text(invokeId) + u".UpdateUI(" + NumberToText(notificationCode) + u", " + Text(notificationText);
}

Notifications ParseNotifications(std::u16string_view invokeId, std::u16string_view logLines)
{
    const Text beginning = Text(invokeId) + u".UpdateUI(";
    Notifications found;
    for (std::size_t i = logLines.find(beginning); i != Text::npos; i = logLines.find(beginning, i)) {
        i += beginning.size();
        const std::size_t comma = logLines.find(u", ", i), end = logLines.find(u")\n", i);
        found.emplace_back(ParseNumber<std::int32_t>(logLines.substr(i, comma - i)),
                           logLines.substr(comma + 2, end - comma - 2));
    }
    return found;
}
