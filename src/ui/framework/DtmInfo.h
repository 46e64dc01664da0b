// The state of a DTM, read from a DTMInfo document (XML). A document that the DTM sends as a notification contains only
// the values that have changed.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "platform/ComPtr.h"
#include "platform/Text.h"

#include <optional>

struct DtmInfo
{
    Text name;
    Text connectionState; // For example "Online", or "Aborted" if the connection to the device was lost.
    Text dataSetState;
    Text userLevel;
    Text modifiedInDevice; // "0", "1", "false" or "true", as in the XML. Empty if the attribute is missing.
    std::optional<bool> isCommunicating;
    std::optional<bool> isPrivateDialogEnabled;
    bool isLanguageChanged = false;

    // These functions return nullopt if `connectionState` is empty.
    std::optional<bool> IsOnline() const;
    std::optional<bool> IsCommunicationSet() const; // True if the DTM has a communication path, even while offline.

    bool operator==(const DtmInfo&) const = default;
};

DtmInfo ParseDtmInfo(std::u16string_view xml); // Returns an empty DtmInfo if the XML is invalid.

// Asks the DTM for its current state. Returns an empty DtmInfo if `dtm` is null or the call fails.
DtmInfo RequestDtmInfo(const ComPtr<IDTMBaseServices>& dtm);
