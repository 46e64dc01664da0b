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
    bool CheckUnappliedData() override; // Nobody is asked.

protected:
    void TransferParameters() override;
    void ReadParameter(std::uint32_t parameter) const;

private:
    void OnBeforeTransfer() override;
    void OnStopped() override;
    void RequestSave(bool aborted) override;
    IVirtualMemory& GetOfflineVirtualMemory() const;

    struct Values
    {
        CBinaryBuffer applied;
        CBinaryBuffer working; // With what nobody has applied yet.
    };
    std::optional<Values> m_former; // Of the data set, before this upload.
};
