#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IUploadService : public ITransferService
{
public:
    // Reads the parameters that were added with AddParameter from the device, and stores them in the data set and in
    // the online store. Sets `aborted` to true if the upload was cancelled.
    //
    // Returns false if the upload failed or was cancelled, or if the device rejected a command. The data set then keeps
    // its previous values.
    virtual bool PerformUploadFromDevice(bool& aborted) = 0;
};
