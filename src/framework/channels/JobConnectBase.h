// A job that opens a connection for a child DTM.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "framework/base/SchemaVersion.h"
#include "framework/channels/CommonJobBase.h"

class CJobConnectBase : public CCommonJobBase
{
public:
    void Execute() final;
    void SendResponse() final;
    void Drop() final;

protected:
    using CCommonJobBase::CCommonJobBase;

    // Throws CBaseException if `invokeId` is empty or `callback` is null.
    void InitializeBase(std::u16string_view invokeId, IFdtCommunicationEvents* callback);

    // Ends the connection attempt and sends `response` to the child DTM. DoExecute() must either call this function or
    // throw an exception.
    void Finish(bool isConnected, std::u16string_view response);

    IConnection& GetConnection() const { return *m_connection; }

private:
    // Opens the connection for the child DTM. Sets `parentVersion` to the FDT version of the parent, which is this DTM.
    virtual void DoExecute(SchemaVersion& parentVersion) = 0;

    // Returns an XML document that tells the child DTM which FDT version this DTM (the parent) uses. Throws
    // CBaseException if the frame application is too old to provide the XML schema for this document.
    Text BuildParentVersionDocument() const;

    Text m_invokeId;
    std::shared_ptr<IConnection> m_connection;
    SchemaVersion m_parentVersion;
    bool m_isConnected = false;
    Text m_response;
};
