#pragma once

#include <cstdint>

// The models of the multiplexer family. A new one also needs a line in DeviceTypeInterface.cpp, its short name in
// AllowedMuxManager.cpp, its device type in DtmSpecific/ParameterTable.h with its text in data/NLS/Language.xml (users
// read it), the size of a loop's number in MuxEventLog.cpp, and an entry each in data/XML/DTMInfo.xml (frames offer it)
// and data/XML/AllowedMux.xml (the DTM serves it).
enum class MuxModel : std::uint32_t
{
    None,
    KX20,
    KX10,
    RV90,
    KX21_22,
    KX24
};
