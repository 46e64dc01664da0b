// An entry in the project of the simulated frame: a device and its DTM, if the device has one.
#pragma once

#include "fdt/IFdtCommunication.h"

#include "platform/ComPtr.h"

#include <cstdint>
#include <vector>

// The stages of a DTM's startup, in order.
enum class DtmStage
{
    New,
    Created, // Has a new or a loaded data set.
    Enabled, // Knows the frame. A DTM with a loaded data set skips this stage.
    Running,
    Configured,
    CommunicationSet
};

struct DtmEntry
{
    Text systemTag;
    ComPtr<IUnknown> dtm = {};
    Text channelPath = {}; // The channel that the DTM is connected to, such as "T1/Channel_001".
    Text deviceType = u"Zorvik KX20 Multiplexer";
    Text vendor = {}; // The vendor of the device.
    Text userLevel = u"operator";
    ComPtr<IFdtCommunication> communication = {}; // Passed to IDtm::SetCommunication.
    std::vector<std::uint8_t> dataSet = {};       // The last saved data set. If it is not empty, the DTM loads it.

    DtmStage stage = DtmStage::New;
    bool isLocked = false;        // The DTM has locked its data set.
    int unreleasedReferences = 0; // The number of GetDtm() calls for this DTM without a matching ReleaseDtm() call.
};
