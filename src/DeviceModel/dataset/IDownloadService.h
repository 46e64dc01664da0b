#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Returns false if the download fails or is cancelled, even if the device has received some values. `aborted` is
    // true only if it was cancelled.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
