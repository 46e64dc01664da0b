/*
 * Declares the download from the data set to the device; PerformDownloadToDevice leaves the
 * sequence to TransferWithAudit, and the private overrides supply steps to the base class.
 */
#pragma once

#include "DeviceModel/dataset/TransferBase.h"

class CDownloadService final : public CTransferBase<IDownloadService>
{
public:
    explicit CDownloadService(const CUpDownLoadEnvironment& environment);

    bool PerformDownloadToDevice(bool& aborted) override { return TransferWithAudit(aborted); }
    bool CheckUnappliedData() override;

private:
    void TransferParameters() override;
    bool IsMissingInDataSet(std::uint32_t parameter) const;
    void WriteParameter(std::uint32_t parameter) const;
    void RequestDataSetSave(bool aborted) override;
};
