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

    // Sends `response` to the child DTM. DoExecute() must either call this function or throw an exception.
    void Finish(bool isConnected, std::u16string_view response);

    IConnection& GetConnection() const { return *m_connection; }

private:
    // Override this to open the connection for the child DTM. Set `parentVersion` to the FDT version of this DTM, which
    // is the parent of the child DTM.
    virtual void DoExecute(SchemaVersion& parentVersion) = 0;

    Text BuildParentVersionDocument() const;

    Text m_invokeId;
    std::shared_ptr<IConnection> m_connection;
    SchemaVersion m_parentVersion;
    bool m_isConnected = false;
    Text m_response;
};
