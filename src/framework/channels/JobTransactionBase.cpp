#include "framework/channels/JobTransactionBase.h"

#include "framework/channels/IConnectionList.h"

void CJobTransactionBase::SendResponse()
{
    const std::shared_ptr<IConnection> connection = Environment().GetConnectionList().GetConnection(GetReference());
    if (!connection) return;
    CallChild([&] {
        if (const auto child = connection->GetCommunicationEvents())
            child->OnTransactionResponse(Bstr(GetInvokeId()).Get(), Bstr(GetResponse()).Get());
    });
}
