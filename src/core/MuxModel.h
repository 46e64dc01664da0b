#pragma once

#include <cstdint>

// The models of the multiplexer family. To add a model, also change these files:
//
//     DeviceTypeInterface.cpp         a line with its properties
//     AllowedMuxManager.cpp           its short name
//     MuxEventLog.cpp                 the size of the loop number in its events
//     DtmSpecific/ParameterTable.h    its device type
//     data/NLS/Language.xml           the text of the device type for the user
//     data/XML/DTMInfo.xml            an entry, so that frames offer the model
//     data/XML/AllowedMux.xml         an entry, so that the DTM accepts the model
enum class MuxModel : std::uint32_t
{
    Unknown,
    KX20,
    KX10,
    RV90,
    KX21_22,
    KX24
};
