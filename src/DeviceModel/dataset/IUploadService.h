#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // From the device into the data set. False if it was cancelled or has failed; the data set then is as it was.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
