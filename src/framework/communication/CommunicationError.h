// Builds and recognizes the XML document that reports a failed communication request.
#pragma once

#include "framework/base/FdtEnumerations.h"

// `tag` is the tag of the DTM or channel that reports the error. Empty values of `errorCode` and `descriptor` are
// omitted.
Text BuildCommunicationErrorXML(FdtCommunicationError error, std::u16string_view tag,
                                std::u16string_view errorCode = {}, std::u16string_view descriptor = {});

// Returns true if `xml` reports a failed communication request. Throws CBaseException (InvalidXml) if `xml` is not
// valid XML.
bool IsCommunicationErrorXML(std::u16string_view xml);
