// Lets go of a connection that is over, and tells its child if that does not know. It runs on the job worker, where the
// child's interface is held, and behind the answers that are still on their way: a child must not hear of the end of a
// connection first and of its beginning later.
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
