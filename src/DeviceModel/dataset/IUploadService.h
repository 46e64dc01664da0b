#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // Returns false if the upload fails or is cancelled, and restores the previous data set. `aborted` tells you
    // whether the upload was cancelled.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
