#include "peers/frame/FrameControl.h"

FrameControl::FrameControl(std::shared_ptr<CallLog> log, std::u16string_view progId, std::u16string_view invokeId)
    : Peer(std::move(log), invokeId),
      m_progId(progId),
      m_invokeId(invokeId)
{
}

HRESULT FrameControl::Init(BSTR, BSTR, IDtm* dtm, VARIANT_BOOL* result)
try {
    m_dtm = ComPtr<IDtm>(dtm).As<IDTMBaseServices>();
    return m_dtm->RegisterActiveXControl(m_progId.Get(), m_invokeId.Get(), DispatchPart(), VARIANT_FALSE, result);
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT FrameControl::PrepareToRelease(VARIANT_BOOL* result)
try {
    const ComPtr<IDTMBaseServices> dtm = std::move(m_dtm);
    return dtm->UnregisterActiveXControl(m_invokeId.Get(), VARIANT_FALSE, result);
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT FrameControl::UpdateUI(std::int32_t code, VARIANT data)
{
    if (data.vt != VT_BSTR) return DISP_E_TYPEMISMATCH;
    return Serve(u"UpdateUI", {code, data.bstr});
}
