// A document that describes a DTM to the frame application. Some of the elements and attributes are not allowed in
// FDT 1.2, so the DTM must remove them for older frames.
#pragma once

#include <string_view>

inline constexpr std::u16string_view c_informationDocument =
    u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>"
    u"<FDTVersion major='1' minor='2' release='1' build='0'/><DtmSchemaPaths/><DtmDeviceTypes>"
    u"<fdt:DtmDeviceType classificationId='motor' dtmDevTypeID='x' dtmDevTypeIDVersion='1' "
    u"deviceTypeInformationPath='p'>"
    u"<fdt:VersionInformation name='N'/><fdt:DeviceIcon path='a' deviceGraphicState='device'/><fdt:DeviceIcon "
    u"path='b'/>"
    u"<fdt:DeviceBitmap path='c'/></fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>";
