// Releases a closed connection. If `sendAbort` is true, also notifies the child DTM that the connection was closed.
//
// This is a job for two reasons. The connection must be released on the job worker, because this thread uses the child
// DTM's interface. And the notification must wait in the queue until all earlier responses have been sent. Otherwise, a
// child DTM could be notified that its connection was closed before it learns that the connection was opened.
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
