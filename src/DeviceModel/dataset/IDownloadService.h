#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Returns false if the download fails or is cancelled. The device may then have received only some of the values.
    // Sets `aborted` to true if the download was cancelled.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
