// The content of a DTMInfo document, which describes the state of a DTM. GetDTMInfo returns a document with the current
// state. When the state changes, the DTM sends a document that contains only the changed attribute. If an attribute is
// missing from the document, its member is empty.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "platform/ComPtr.h"
#include "platform/Text.h"

#include <optional>

struct DtmInfo
{
    Text name;
    Text state; // After the connection has been lost, the state is "Aborted" instead of "CommunicationSet".
    Text dataSetState;
    Text userLevel;
    Text modifiedInDevice; // A boolean: "1", "true", "0" or "false".
    std::optional<bool> isCommunicating;
    std::optional<bool> isPrivateDialogEnabled;
    bool isLanguageChanged = false;

    // Returns true if the DTM is connected to its device. Returns nullopt if the document does not contain the state.
    std::optional<bool> IsOnline() const;

    // Returns true if the frame has called IDtm::SetCommunication. The DTM can then connect to its device at any time,
    // so addresses must not be changed. Returns nullopt if the document does not contain the state.
    std::optional<bool> IsCommunicationSet() const;

    bool operator==(const DtmInfo&) const = default;
};

DtmInfo ParseDtmInfo(std::u16string_view text); // Returns an empty DtmInfo if `text` is not valid XML.

// Requests the current state from the DTM. Returns an empty DtmInfo if `dtm` is null or returns an error.
DtmInfo RequestDtmInfo(const ComPtr<IDTMBaseServices>& dtm);
