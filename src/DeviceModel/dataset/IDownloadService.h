#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Writes all parameters that were added with AddParameter from the data set to the device. Sets `aborted` to true
    // if the download was cancelled.
    //
    // Returns false if the download was cancelled or has failed, or if the device has rejected a value. The device may
    // then have received some of the values, but not all.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
