// The content of a DTMInfo document, in which a DTM reports its state as XML. IDTMBaseServices::GetDTMInfo returns the
// complete document. When the state changes, the DTM also sends a document that contains only the changed attribute. If
// an attribute is missing, its member is empty.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "platform/ComPtr.h"
#include "platform/Text.h"

#include <optional>

struct DtmInfo
{
    Text name;
    Text state; // For example "Online". "Aborted" means that the connection to the device has been lost.
    Text dataSetState;
    Text userLevel;
    Text modifiedInDevice; // A flag, which can be "0", "1", "false" or "true".
    std::optional<bool> isCommunicating;
    std::optional<bool> isPrivateDialogEnabled;
    bool isLanguageChanged = false;

    // Returns true if the DTM is connected to its device, or nullopt if the document does not contain the state.
    std::optional<bool> IsOnline() const;

    // Returns true if the frame has given the DTM access to the device with IDtm::SetCommunication. The DTM can then
    // connect at any time, so device addresses must not be changed. Returns nullopt if the document does not contain
    // the state.
    std::optional<bool> IsCommunicationSet() const;

    bool operator==(const DtmInfo&) const = default;
};

DtmInfo ParseDtmInfo(std::u16string_view xml); // Returns an empty DtmInfo if the XML is invalid.

// Requests the current state from the DTM. Returns an empty DtmInfo if `dtm` is null or returns an error.
DtmInfo RequestDtmInfo(const ComPtr<IDTMBaseServices>& dtm);
