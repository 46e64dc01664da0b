// Functions that create and recognize the XML documents that report failed communication requests.
#pragma once

#include "framework/base/FdtEnumerations.h"

// `tag` identifies the DTM or channel that reports the error.
Text BuildCommunicationErrorXML(FdtCommunicationError error, std::u16string_view tag,
                                std::u16string_view errorCode = {}, std::u16string_view descriptor = {});

// Returns true if `xml` reports a failed communication request. Throws CBaseException if `xml` is invalid.
bool IsCommunicationErrorXML(std::u16string_view xml);
