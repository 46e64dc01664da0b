// Builds and recognizes the XML document that reports a failed communication request.
#pragma once

#include "framework/base/FdtEnumerations.h"

// `tag` is the tag of the DTM or channel. The document contains `errorCode` and `descriptor` only if they are not
// empty.
Text BuildCommunicationErrorXML(FdtCommunicationError error, std::u16string_view tag,
                                std::u16string_view errorCode = {}, std::u16string_view descriptor = {});

// Throws CBaseException (InvalidXml) if `xml` is not an XML document.
bool IsCommunicationErrorXML(std::u16string_view xml);
