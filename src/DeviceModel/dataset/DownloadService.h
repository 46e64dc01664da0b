#pragma once

#include "DeviceModel/dataset/TransferBase.h"

class CDownloadService final : public CTransferBase<IDownloadService>
{
public:
    explicit CDownloadService(const CUpDownLoadEnvironment& environment);

    bool PerformDownloadToDevice(bool& aborted) override { return Perform(aborted); }
    bool CheckUnappliedData() override; // The user decides.

private:
    void TransferParameters() override;
    bool IsMissing(std::uint32_t parameter) const;
    void WriteParameter(std::uint32_t parameter) const;
    void RequestSave(bool aborted) override;
};
