#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Returns false if the download fails or is cancelled; the device may then have received only some of the values.
    // `aborted` tells you whether it was cancelled.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
