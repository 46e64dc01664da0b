#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // If the upload fails or is cancelled, restores the previous data set and returns false. Sets `aborted` to true if
    // the upload was cancelled.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
