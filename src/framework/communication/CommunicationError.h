// The document by which partners tell each other that a communication request failed.
#pragma once

#include "framework/base/FdtEnumerations.h"

// `tag` names the DTM or channel. An empty code or descriptor is left out.
Text BuildCommunicationErrorXML(FdtCommunicationError error, std::u16string_view tag,
                                std::u16string_view errorCode = {}, std::u16string_view descriptor = {});

// Throws CBaseException for a text that is no XML.
bool IsCommunicationErrorXML(std::u16string_view xml);
