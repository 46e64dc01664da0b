#include "comm/serial/Communication.h"

#include "platform/ComServer.h"
#include "platform/InterfaceTable.h"

#include <utility>

namespace {

constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"}, {u"Programmable", u""}};
constexpr ComClass c_classes[] = {{u"3B216E3C-DD05-4EAE-8A8C-386FB1CDD20B"_guid, u"Communication Class",
                                   u"Sarnoth.Communication", u"Sarnoth.Communication.1", CreateObject<CCommunication>,
                                   c_values}};

} // namespace

std::span<const ComClass> ComClasses() { return c_classes; }

HRESULT CCommunication::OpenPort(std::int32_t port, BSTR baudRate, BSTR parity, BSTR dataBits, BSTR stopBits,
                                 VARIANT_BOOL* result)
try {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    const auto number = static_cast<std::uint16_t>(port);
    const CPortWrapper::LineSettings settings{ToText(baudRate), ToText(parity), ToText(dataBits), ToText(stopBits)};
    if (m_port) {
        // Later calls cannot change the port or its settings. They only reopen the port if the serial adapter was
        // unplugged.
        *result = ToVariantBool(m_port->EnsureOpen(number, settings));
        return S_OK;
    }
    m_port = CPortWrapper::GetOrCreate(number, m_clientId);
    *result = ToVariantBool(m_port->Open(settings));
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT CCommunication::SendFrame(VARIANT frame, VARIANT_BOOL preSequence)
try {
    if (!m_port) return E_FAIL;
    m_port->Enqueue(m_clientId, frame, preSequence == VARIANT_TRUE);
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT CCommunication::RegisterCallback(IUnknown* callback)
try {
    if (!callback) return E_POINTER;
    const auto client = ComPtr(callback).As<ISerialCommsCallback>();
    if (!m_port || !client) return E_FAIL;
    m_port->SetClientCookie(m_clientId, InterfaceTable::Register<ISerialCommsCallback>(client.Get()));
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

void CCommunication::PrepareDestruction()
{
    if (m_port) m_port->RemoveClient(m_clientId);
}
