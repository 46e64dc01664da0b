#pragma once

#include "DeviceModel/commands/CommandIdentifier.h"
#include "DeviceModel/dataset/UploadService.h"

// An upload that first reads the parameters that were added with AddParameter, and then sends additional read commands.
class CHartUploadService final : public CUploadService
{
public:
    explicit CHartUploadService(const CUpDownLoadEnvironment& environment,
                                std::vector<CCommandIdentifier> readCommands = {})
        : CUploadService(environment),
          m_readCommands(std::move(readCommands))
    {
    }

private:
    void TransferParameters() override;
    void ProcessParameterList(std::size_t total);
    void ProcessCommandList(std::size_t total);

    const std::vector<CCommandIdentifier> m_readCommands;
};
