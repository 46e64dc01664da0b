#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // Returns false if the upload fails or is cancelled, and restores the previous data set. In the second case, sets
    // `aborted` to true.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
