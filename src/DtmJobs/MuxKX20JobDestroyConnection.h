// Releases a closed connection, and notifies the child DTM if `sendAbort` is true.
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

    // Tells the child DTM that it is disconnected, if `sendAbort` is true. This must not happen in Execute(), because
    // earlier responses may still be queued.
    void SendResponse() override;

private:
    std::shared_ptr<IConnection> m_connection;
    const bool m_sendAbort;
};
