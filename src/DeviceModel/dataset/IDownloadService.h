#pragma once

#include "DeviceModel/dataset/ITransferService.h"

class IDownloadService : public ITransferService
{
public:
    // Returns false if the download failed or was cancelled (`aborted`). The device may then have received some of the
    // values.
    virtual bool PerformDownloadToDevice(bool& aborted) = 0;
};
