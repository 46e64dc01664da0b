// Opens a connection for a child.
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

    // Throws CBaseException for an empty id and for a child without a callback.
    void InitializeBase(std::u16string_view invokeId, IFdtCommunicationEvents* callback);

    // By DoExecute. Only a connection that was made is listed, and that before the child hears of it.
    void Finish(bool isConnected, std::u16string_view response);

    IConnection& GetConnection() const { return *m_connection; }

private:
    // `parentVersion` is what a newer child is told of the DTM; 0.0.0.0 tells nothing.
    virtual void DoExecute(SchemaVersion& parentVersion) = 0;
    Text BuildVersionDocument() const; // Throws CBaseException if its schema is missing.

    Text m_invokeId;
    std::shared_ptr<IConnection> m_connection;
    SchemaVersion m_parentVersion;
    bool m_isConnected = false;
    Text m_response;
};
