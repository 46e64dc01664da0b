// Releases a connection that has been closed, and notifies its child DTM if `sendAbort` is true. This must happen on
// the job worker, because that thread holds a reference to the child DTM's interface. The job is queued behind all
// responses that have not been sent yet. Otherwise, a child DTM could be notified that its connection has been closed
// before it receives the response to its connect request.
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
