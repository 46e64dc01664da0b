// Lets go of connections that are over. It runs behind the answers that are still on their way to the children, on the
// job worker, where their interfaces are held.
#pragma once

#include "framework/CommonJobBase.h"

#include <vector>

class CMuxKX20JobDestroyConnection final : public CCommonJobBase
{
public:
    explicit CMuxKX20JobDestroyConnection(IJobEnvironment& environment) : CCommonJobBase(environment) {}

    void AddConnection(std::shared_ptr<IConnection> connection) { m_connections.push_back(std::move(connection)); }

    void Execute() override {}
    void SendResponse() override;

private:
    std::vector<std::shared_ptr<IConnection>> m_connections;
};
