#include "peers/instrument/ChildDtm.h"

#include "common/Conversions.h"
#include "platform/Xml.h"

namespace {

Bstr HartDocument(const Text& content)
{
    return Bstr(u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>" +
                content + u"</FDT>");
}

Text Read(BSTR document, std::u16string_view path)
{
    const XmlLoadResult load = LoadXml(View(document));
    const XmlNode node = load ? load.document.SelectOne(path) : XmlNode();
    return node ? node.InnerText() : Text();
}

} // namespace

ChildDtm::ChildDtm(std::shared_ptr<CallLog> log, std::u16string_view name) : Peer(std::move(log), name) {}

bool ChildDtm::Connect(std::u16string_view invokeId)
{
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    m_channel->ConnectRequest(static_cast<IFdtCommunicationEvents*>(this), Bstr(invokeId).Get(),
                              Bstr(u"036D1498-387B-11D4-86E1-00E0987270B9").Get(),
                              HartDocument(u"<ConnectRequest fdt:tag='" + EscapeXml(tag) +
                                           u"'><ShortAddress shortAddress='" + address + u"'/></ConnectRequest>")
                                  .Get(),
                              &isAccepted);
    return isAccepted == VARIANT_TRUE;
}

bool ChildDtm::SendCommand(std::u16string_view invokeId, std::uint8_t command, std::u16string_view hexBytes)
{
    const Text data = hexBytes.empty() ? Text() : u"<fdt:CommunicationData byteArray='" + Text(hexBytes) + u"'/>";
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    m_channel->TransactionRequest(Bstr(invokeId).Get(),
                                  HartDocument(u"<DataExchangeRequest commandNumber='" +
                                               CConversions::uchar_to_string(command) + u"' communicationReference='" +
                                               m_connectionReference + u"'>" + data + u"</DataExchangeRequest>")
                                      .Get(),
                                  &isAccepted);
    return isAccepted == VARIANT_TRUE;
}

bool ChildDtm::Disconnect(std::u16string_view invokeId)
{
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    m_channel->DisconnectRequest(
        Bstr(invokeId).Get(),
        HartDocument(u"<DisconnectRequest communicationReference='" + m_connectionReference + u"'/>").Get(),
        &isAccepted);
    return isAccepted == VARIANT_TRUE;
}

HRESULT ChildDtm::GetParameters(BSTR parameterPath, BSTR* parameters)
{
    return HandleCall(u"GetParameters", {parameterPath}, parameters, [&] {
        return Variant(u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
                       u"fdt:storageState='persistent' fdt:dataSetState='default'><fdt:DtmDeviceType>"
                       u"<fdt:VersionInformation name='Transmitter'/><fdt:BusCategories>" +
                       busCategories + u"</fdt:BusCategories></fdt:DtmDeviceType><DtmDevice fdt:tag='" +
                       EscapeXml(tag) + u"'><BusInformation><SlaveAddress slaveAddress='" + address +
                       u"'/></BusInformation></DtmDevice></FDT>");
    });
}

HRESULT ChildDtm::SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result)
{
    return HandleCall(u"SetParameters", {parameterPath}, result, [&] {
        if (addressChange == AddressChange::Rejected) return Variant(false);
        tag = Read(parameters, u"//DtmDevice/@fdt:tag");
        if (addressChange == AddressChange::Accepted) address = Read(parameters, u"//@slaveAddress");
        return Variant(true);
    });
}

void ChildDtm::StoreConnectionReference(BSTR response)
{
    m_connectionReference = Read(response, u"//@communicationReference");
}

HRESULT ChildDtm::OnAbort(BSTR communicationReference)
{
    m_connectionReference.clear();
    return HandleCall(u"OnAbort", {communicationReference});
}

HRESULT ChildDtm::OnConnectResponse(BSTR invokeId, BSTR response)
{
    StoreConnectionReference(response);
    return HandleCall(u"OnConnectResponse", {invokeId, response});
}

HRESULT ChildDtm::OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response)
{
    StoreConnectionReference(response);
    return HandleCall(u"OnConnectResponse2", {invokeId, parentVersion, response});
}

HRESULT ChildDtm::OnDisconnectResponse(BSTR invokeId, BSTR response)
{
    m_connectionReference.clear();
    return HandleCall(u"OnDisconnectResponse", {invokeId, response});
}

HRESULT ChildDtm::OnTransactionResponse(BSTR invokeId, BSTR response)
{
    return HandleCall(u"OnTransactionResponse", {invokeId, response});
}
