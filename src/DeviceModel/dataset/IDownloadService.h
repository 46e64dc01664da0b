#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Returns false if the download fails or is cancelled. Some values may already have been written to the device.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
