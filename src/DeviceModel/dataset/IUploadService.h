#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // Updates the data set and the online store. If the upload fails or is cancelled (`aborted`), restores the data set
    // and returns false.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
