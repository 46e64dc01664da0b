#pragma once

#include "DeviceModel/commands/CommandIdentifier.h"
#include "DeviceModel/dataset/UploadService.h"

// Reads the parameters that were added with AddParameter, and then sends any additional read commands.
class CHartUploadService final : public CUploadService
{
public:
    explicit CHartUploadService(const CUpDownLoadEnvironment& environment,
                                std::vector<CCommandIdentifier> additionalReadCommands = {})
        : CUploadService(environment),
          m_additionalReadCommands(std::move(additionalReadCommands))
    {
    }

private:
    void TransferParameters() override;
    void ProcessParameterList(std::size_t totalStepCount);
    void ProcessCommandList(std::size_t totalStepCount);

    const std::vector<CCommandIdentifier> m_additionalReadCommands;
};
