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

HRESULT WindowlessControl::UpdateUI(std::int32_t code, VARIANT data)
{
    if (data.vt != VT_BSTR) return DISP_E_TYPEMISMATCH;
    return ServeCall(u"UpdateUI", {code, data.bstr});
}

Text NotificationLine(std::u16string_view control, std::int32_t code, std::u16string_view text)
{
    return Text(control) + u".UpdateUI(" + NumberToText(code) + u", " + Text(text);
}

Notifications ParseNotifications(std::u16string_view control, std::u16string_view lines)
{
    const Text beginning = Text(control) + u".UpdateUI(";
    Notifications found;
    for (std::size_t i = lines.find(beginning); i != Text::npos; i = lines.find(beginning, i)) {
        i += beginning.size();
        const std::size_t comma = lines.find(u", ", i), end = lines.find(u")\n", i);
        found.emplace_back(ParseNumber<std::int32_t>(lines.substr(i, comma - i)),
                           lines.substr(comma + 2, end - comma - 2));
    }
    return found;
}
