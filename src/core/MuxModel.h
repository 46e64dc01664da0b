#pragma once

#include <cstdint>

// The models of the multiplexer family. To add a model, edit these files:
//
//     DeviceTypeInterface.cpp         properties
//     AllowedMuxManager.cpp           short name
//     MuxEventLog.cpp                 size of the loop number in an event
//     DtmSpecific/ParameterTable.h    device type
//     data/NLS/Language.xml           name that the user sees
//     data/XML/DTMInfo.xml            models that the frame offers to the user
//     data/XML/AllowedMux.xml         allowed multiplexers
enum class MuxModel : std::uint32_t
{
    Unknown,
    KX20,
    KX10,
    RV90,
    KX21_22,
    KX24
};
