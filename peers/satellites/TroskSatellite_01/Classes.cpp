/*
 * Lists the single COM class of this library, with its ids and factory, for the server code that
 * calls ComClasses().
 */
#include "peers/satellites/ChannelDictionary.h"

#include "platform/ComServer.h"

namespace {

constexpr ComClass c_classes[] = {{CLSID_ChannelDictionary, u"Channel Dictionary", u"TroskSatellite.ChannelDictionary",
                                   u"TroskSatellite.ChannelDictionary.1", CreateObject<ChannelDictionary>}};

} // namespace

std::span<const ComClass> ComClasses() { return c_classes; }
