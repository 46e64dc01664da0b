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

    // DoExecute() must pass its result to this function, which informs the child DTM. If `isConnected` is true, adds
    // the connection to the connection list.
    void Finish(bool isConnected, std::u16string_view response);

    IConnection& GetConnection() const { return *m_connection; }

private:
    // Must open the connection, and set `parentVersion` to the FDT version of this DTM.
    virtual void DoExecute(SchemaVersion& parentVersion) = 0;

    // Throws CBaseException if the frame is too old to have the schema for this document.
    Text BuildParentVersionDocument() const;

    Text m_invokeId;
    std::shared_ptr<IConnection> m_connection;
    SchemaVersion m_parentVersion;
    bool m_isConnected = false;
    Text m_response;
};
