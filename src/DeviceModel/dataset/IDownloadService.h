#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Returns false if the download fails or is cancelled. The device may already have received some of the values.
    // `aborted` is set to true only if the download was cancelled.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
