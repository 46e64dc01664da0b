// Creates and detects the XML documents that report failed communication requests.
#pragma once

#include "framework/base/FdtEnumerations.h"

// `tag` identifies the DTM or channel that reports the error. `errorCode` and `descriptor` are left out if they are
// empty.
Text BuildCommunicationErrorXML(FdtCommunicationError error, std::u16string_view tag,
                                std::u16string_view errorCode = {}, std::u16string_view descriptor = {});

// Returns true if `xml` reports a failed communication request. Throws CBaseException (InvalidXml) if `xml` is not
// valid XML.
bool IsCommunicationErrorXML(std::u16string_view xml);
