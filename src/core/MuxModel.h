#pragma once

#include <cstdint>

// The models of the multiplexer family. To add a model, edit these files:
//
//     DeviceTypeInterface.cpp         properties
//     AllowedMuxManager.cpp           short name
//     MuxEventLog.cpp                 number of bytes that the loop number takes up in an event
//     DtmSpecific/ParameterTable.h    device type
//     data/NLS/Language.xml           name of the device type as the user sees it
//     data/XML/DTMInfo.xml            models that the frame (host application) offers to the user
//     data/XML/AllowedMux.xml         list of allowed multiplexers
enum class MuxModel : std::uint32_t
{
    Unknown,
    KX20,
    KX10,
    RV90,
    KX21_22,
    KX24
};
