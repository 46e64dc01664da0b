#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // Reads all parameters that were added with AddParameter from the device into the data set and into the online
    // store. Sets `aborted` to true if the upload was cancelled.
    //
    // Returns false if the upload was cancelled or has failed, or if the device has rejected a command. The data set
    // then contains its previous values again.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
