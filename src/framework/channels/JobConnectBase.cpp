#include "framework/channels/JobConnectBase.h"

#include "fdt/IFdtCommunicationEvents2.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/channels/Connection.h"
#include "framework/channels/IConnectionList.h"
#include "framework/communication/CommunicationError.h"

void CJobConnectBase::InitializeBase(std::u16string_view invokeId, IFdtCommunicationEvents* callback)
{
    if (invokeId.empty() || !callback)
        throw CBaseException(u"CJobConnectBase::InitializeBase", BaseErrorCode::InvalidArgument);
    m_invokeId = invokeId;
    m_connection = std::make_shared<CConnection>(callback);
}

void CJobConnectBase::Execute()
{
    const std::optional<Text> failure =
        RunAndGetErrorDocument(u"CJobConnectBase::Execute", [this] { DoExecute(m_parentVersion); });
    if (failure) Finish(false, *failure);
}

void CJobConnectBase::Drop() { Finish(false, BuildCommunicationErrorXML(FdtCommunicationError::Abort, GetDTMTag())); }

void CJobConnectBase::Finish(bool isConnected, std::u16string_view response)
{
    m_response = response;
    m_isConnected = isConnected;
    // Add the connection before sending the response, because the child DTM may use it immediately.
    if (isConnected) GetEnvironment().GetConnectionList().AddConnection(m_connection);
    QueueAnswer();
}

Text CJobConnectBase::BuildParentVersionDocument() const
{
    Text document = u"<FDT xmlns=\"x-schema:FDTConnectResponseSchema.xml\" "
                    u"xmlns:fdtvers=\"x-schema:DTMInformationSchema.xml\"><ParentVersion><fdtvers:FDTVersion" +
                    FormatXmlAttribute(u"major", m_parentVersion.major) +
                    FormatXmlAttribute(u"minor", m_parentVersion.minor) +
                    FormatXmlAttribute(u"release", m_parentVersion.release) +
                    FormatXmlAttribute(u"build", m_parentVersion.build) + u"/></ParentVersion></FDT>";
    // Validate the document against the frame application's schemas. This throws an exception if the frame is too old
    // to have the schema for this document.
    GetXMLLoader().LoadFromString(document, true);
    return document;
}

void CJobConnectBase::SendResponse()
{
    const ComPtr<IFdtCommunicationEvents> child = m_connection->GetCommunicationEvents();
    const Bstr invokeId(m_invokeId);
    const Bstr response(m_response);

    // If the child DTM supports IFdtCommunicationEvents2, send it the FDT version of this DTM together with the connect
    // response. If the version document cannot be created, send the connect response without it.
    ComPtr<IFdtCommunicationEvents2> newerChild;
    Text version;
    CallChildDTM([&] {
        if (m_parentVersion > SchemaVersion()) newerChild = child.As<IFdtCommunicationEvents2>();
        if (newerChild) version = BuildParentVersionDocument();
    });
    CallChildDTM([&] {
        if (!version.empty())
            newerChild->OnConnectResponse2(invokeId.Get(), Bstr(version).Get(), response.Get());
        else
            child->OnConnectResponse(invokeId.Get(), response.Get());
        if (m_isConnected) m_connection->BeginOptimization();
    });
}
