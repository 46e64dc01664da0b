#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // From the data set into the device. False if it was cancelled, has failed or a value was refused; the device then
    // has a part of it.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
