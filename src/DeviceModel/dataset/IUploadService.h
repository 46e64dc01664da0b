#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // If the upload fails or is cancelled, restores the data set and returns false.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
