#include "DtmJobs/MuxKX20JobDestroyConnection.h"

#include "framework/channels/IConnection.h"

void CMuxKX20JobDestroyConnection::SendResponse()
{
    const std::shared_ptr<IConnection> connection = std::move(m_connection);
    if (m_sendAbort)
        CallChildDTM([&] {
            const ComPtr<IFdtCommunicationEvents> child = connection->GetCommunicationEvents();
            if (child) ThrowIfFailed(child->OnAbort(Bstr(connection->GetCommunicationReference()).Get()));
        });
    connection->EndOptimization();
}
