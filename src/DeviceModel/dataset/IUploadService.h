#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // From the device into the data set and the online store. False if it was cancelled, has failed or was refused a
    // value; the data set then is as it was.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
