#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Writes the parameters that were added with AddParameter from the data set to the device. Sets `aborted` to true
    // if the download was cancelled.
    //
    // Returns false if the download failed or was cancelled, or if the device rejected a value. The device may then
    // have received only some of the values.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
