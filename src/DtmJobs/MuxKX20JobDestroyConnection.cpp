#include "DtmJobs/MuxKX20JobDestroyConnection.h"

#include "framework/IConnection.h"

void CMuxKX20JobDestroyConnection::SendResponse()
{
    for (std::shared_ptr<IConnection>& connection : m_connections) {
        connection->EndOptimization();
        connection = nullptr;
    }
    m_connections.clear();
}
