// A device in the project of the simulated frame.
#pragma once

#include "fdt/IFdtCommunication.h"

#include "platform/ComPtr.h"

#include <cstdint>
#include <vector>

// The stages of a DTM's startup, in order.
enum class DtmStage
{
    New,
    Created,          // The data set has been initialized or loaded.
    ConnectedToFrame, // DTMs with a loaded data set skip this stage.
    Running,
    Configured,
    CommunicationSet
};

struct DtmEntry
{
    Text systemTag;
    ComPtr<IUnknown> dtm = {}; // May be null.
    Text channelPath = {};     // The channel that the DTM is connected to, such as "T1/Channel_001".
    Text deviceType = u"Zorvik KX20 Multiplexer";
    Text vendor = {};
    Text userLevel = u"operator";
    ComPtr<IFdtCommunication> communication = {}; // Passed to IDtm::SetCommunication.
    std::vector<std::uint8_t> dataSet = {};       // The last saved data set. If empty, the DTM starts with a new one.

    DtmStage stage = DtmStage::New;
    bool isDataSetLocked = false; // The DTM has locked its data set.
    int unreleasedReferences = 0; // References from GetDtm() that ReleaseDtm() has not released yet.
};
