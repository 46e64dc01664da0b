#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // Reads the parameters from the device into the data set and into the online store. Returns false if the upload was
    // cancelled or has failed, or if the device has rejected a command. In this case, the previous values in the data
    // set are restored.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
