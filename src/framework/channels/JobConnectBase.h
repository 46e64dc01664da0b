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

    // DoExecute() must call this when the connection attempt is over, to send `response` to the child DTM. If
    // `isConnected` is true, the connection is also added to the connection list.
    void Finish(bool isConnected, std::u16string_view response);

    IConnection& GetConnection() const { return *m_connection; }

private:
    // Derived classes open the connection here, and set `parentVersion` to the FDT version of this DTM.
    virtual void DoExecute(SchemaVersion& parentVersion) = 0;

    // Returns the document that informs the child DTM of this DTM's FDT version. Throws CBaseException if the frame is
    // too old to have the schema for the document.
    Text BuildParentVersionDocument() const;

    Text m_invokeId;
    std::shared_ptr<IConnection> m_connection;
    SchemaVersion m_parentVersion;
    bool m_isConnected = false;
    Text m_response;
};
