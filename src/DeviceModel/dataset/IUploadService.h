#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // Restores the data set and returns false if the upload fails or is cancelled. `aborted` is true only if it was
    // cancelled.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
