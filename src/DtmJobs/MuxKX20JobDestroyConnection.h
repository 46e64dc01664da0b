// Releases a closed connection. If `sendAbort` is true, also notifies the child DTM that the connection was closed.
//
// The job worker must do this, because it is the thread that uses the child DTM's interface. Its queue also ensures
// that the child DTM receives the response to its connect request before this notification.
#pragma once

#include "framework/channels/CommonJobBase.h"

class CMuxKX20JobDestroyConnection final : public CCommonJobBase
{
public:
    CMuxKX20JobDestroyConnection(IJobEnvironment& environment, std::shared_ptr<IConnection> connection, bool sendAbort)
        : CCommonJobBase(environment),
          m_connection(std::move(connection)),
          m_sendAbort(sendAbort)
    {
    }

    void Execute() override {}
    void SendResponse() override;

private:
    std::shared_ptr<IConnection> m_connection;
    const bool m_sendAbort;
};
