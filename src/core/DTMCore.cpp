#include "core/DTMCore.h"

#include "platform/ComServer.h"

namespace {

constexpr NamedValue c_values[] = {{u"ThreadingModel", u"Apartment"},
                                   {u"AppID", u"{2B730864-28EC-4f50-BAD5-2046E3D3FA8B}"},
                                   {u"TypeLib", u"{198CD344-A7C9-450D-AA38-A817FA78F69C}"},
                                   {u"Programmable", u""}};
constexpr ComClass c_classes[] = {
    {c_dtmCoreClassId, u"DTMCore Class", u"Tavrel.DTMCore", u"Tavrel.DTMCore.1", CreateObject<CDTMCore>, c_values}};

} // namespace

std::span<const ComClass> ComClasses() { return c_classes; }
