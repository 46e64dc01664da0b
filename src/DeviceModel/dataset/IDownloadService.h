#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Writes the parameters in the data set to the device. Returns false if the download was cancelled or has failed,
    // or if the device has rejected a value. In this case, the device may have received some of the values.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
