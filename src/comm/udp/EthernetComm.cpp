#include "comm/udp/EthernetComm.h"

#include "platform/ComServer.h"

namespace {

constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"}, {u"Programmable", u""}};
constexpr ComClass c_classes[] = {{u"F10B69D1-314F-4999-9933-A0BD1EE53E95"_guid, u"EthernetComm Class",
                                   u"Folvane.EthernetComm", u"Folvane.EthernetComm.1", CreateObject<CEthernetComm>,
                                   c_values}};

} // namespace

std::span<const ComClass> ComClasses() { return c_classes; }

void CEthernetComm::FinishConstruction()
{
    if (!m_socket.Create(m_localAddress)) throw ComError(E_FAIL);
}

HRESULT CEthernetComm::SetDestination(BSTR host)
{
    m_destination = View(host);
    return S_OK;
}

HRESULT CEthernetComm::Send(VARIANT data, VARIANT_BOOL broadcast)
try {
    if (data.vt != (VT_ARRAY | VT_UI1)) return E_FAIL;
    EnsureSocket();
    m_socket.SendDatagram(VariantToBytes(data), broadcast == VARIANT_TRUE, m_destination);
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT CEthernetComm::RegisterCallback(IUnknown* callback)
try {
    if (!callback) return E_POINTER;
    const auto client = ComPtr(callback).As<IEthernetCommsCallback>();
    if (!client) return E_FAIL;
    m_socket.SetCallback(client);
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT CEthernetComm::BindLocalAddress(BSTR address, VARIANT_BOOL* result)
try {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    if (View(address) != m_localAddress) {
        if (!m_socket.Create(View(address))) return E_FAIL;
        m_localAddress = View(address);
    }
    *result = VARIANT_TRUE;
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

HRESULT CEthernetComm::Terminate(VARIANT_BOOL* result)
{
    if (!result) return E_POINTER;
    m_socket.Close();
    *result = VARIANT_TRUE;
    return S_OK;
}

void CEthernetComm::EnsureSocket()
{
    if (!m_socket.IsOpen()) m_socket.Create(m_localAddress);
}
