#pragma once

#include "DeviceModel/dataset/TransferBase.h"
#include "DeviceModel/parameters/BinaryBuffer.h"

#include <optional>

class IVirtualMemory;

class CUploadService : public CTransferBase<IUploadService>
{
public:
    explicit CUploadService(const CUpDownLoadEnvironment& environment);

    bool PerformUploadFromDevice(bool& aborted) override;
    bool CheckUnappliedData() override;

protected:
    void TransferParameters() override;
    void ReadParameter(std::uint32_t parameter) const;

private:
    void OnBeforeTransfer() override;
    void OnTransferAborted() override;
    void RequestDataSetSave(bool aborted) override;
    IVirtualMemory& GetOfflineVirtualMemory() const;

    struct DataSetValues
    {
        CBinaryBuffer appliedValues;
        CBinaryBuffer workingCopy; // Includes changes that the user has not applied yet.
    };

    // A backup of the data set, restored if the upload fails or is cancelled.
    std::optional<DataSetValues> m_previousValues;
};
