// A place in the project of a frame, and the DTM in it, if there is one.
#pragma once

#include "fdt/IFdtCommunication.h"

#include "platform/ComPtr.h"

#include <cstdint>
#include <vector>

// How far the frame has led a DTM.
enum class DtmStage
{
    New,
    Created, // With a new or a loaded data set.
    Enabled, // Knows the frame. With a loaded data set it is Running at once.
    Running,
    Configured,
    CommunicationSet
};

struct FrameDtm
{
    Text systemTag;
    ComPtr<IUnknown> dtm = {};
    Text channelPath = {}; // Of the channel that it lies below, such as "T1/Channel_001".
    Text deviceType = u"Zorvik KX20 Multiplexer";
    Text vendor = {}; // Of the device.
    Text userLevel = u"operator";
    ComPtr<IFdtCommunication> communication = {}; // What SetCommunication hands over.
    std::vector<std::uint8_t> dataSet = {};       // As last saved. The DTM loads it if there is one.

    DtmStage stage = DtmStage::New;
    bool isLocked = false; // The DTM has locked its data set.
    int lent = 0;          // To other DTMs, and not given back yet.
};
