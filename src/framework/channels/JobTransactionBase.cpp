#include "framework/channels/JobTransactionBase.h"

#include "framework/channels/IConnectionList.h"

void CJobTransactionBase::SendResponse()
{
    const std::shared_ptr<IConnection> connection =
        GetEnvironment().GetConnectionList().GetConnection(GetCommunicationReference());
    if (!connection) return;
    CallChildDTM([&] {
        if (const auto child = connection->GetCommunicationEvents())
            child->OnTransactionResponse(Bstr(GetInvokeId()).Get(), Bstr(GetResponse()).Get());
    });
}
