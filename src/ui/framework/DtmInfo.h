// What a DTMInfo document says. The DTM answers the whole of it, and when something has changed it sends one that names
// this alone. Empty or without a value: the document does not say it.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "platform/ComPtr.h"
#include "platform/Text.h"

#include <optional>

struct DtmInfo
{
    Text name;
    Text state; // The DTM's. "Aborted" stands for "CommunicationSet" when it has just lost its device.
    Text dataSetState;
    Text userLevel;
    Text modifiedInDevice; // "1" or "true", "0" or "false".
    std::optional<bool> isCommunicating;
    std::optional<bool> isPrivateDialogEnabled;
    bool isLanguageChanged = false;

    // The DTM is connected to its device, whose values can be read and written.
    std::optional<bool> IsOnline() const;
    // The frame has given the DTM a way to its device: it can connect at any moment, and no address may change.
    std::optional<bool> HasCommunication() const;

    bool operator==(const DtmInfo&) const = default;
};

DtmInfo ParseDtmInfo(std::u16string_view text);             // Says nothing if it is no document.
DtmInfo AskForDtmInfo(const ComPtr<IDTMBaseServices>& dtm); // As it is now. Says nothing without a DTM.
