// An entry in the project of a frame, with its DTM, if there is one.
#pragma once

#include "fdt/IFdtCommunication.h"

#include "platform/ComPtr.h"

#include <cstdint>
#include <vector>

// The stages of a DTM's startup, in this order.
enum class DtmStage
{
    New,
    Created, // Has a new or a loaded data set.
    Enabled, // Knows the frame. A DTM with a loaded data set skips this stage.
    Running,
    Configured,
    CommunicationSet
};

struct FrameDtm
{
    Text systemTag;
    ComPtr<IUnknown> dtm = {};
    Text channelPath = {}; // The channel that the DTM is connected to, such as "T1/Channel_001".
    Text deviceType = u"Zorvik KX20 Multiplexer";
    Text vendor = {}; // The vendor of the device.
    Text userLevel = u"operator";
    ComPtr<IFdtCommunication> communication = {}; // The argument of SetCommunication.
    std::vector<std::uint8_t> dataSet = {};       // The last saved data set. The DTM loads it if it is not empty.

    DtmStage stage = DtmStage::New;
    bool isLocked = false; // The DTM has locked its data set.
    int lentCount = 0;     // How many references other DTMs have received and not released yet.
};
