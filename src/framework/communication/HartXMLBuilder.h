// Builds the XML documents that DTMs exchange for HART communication. Data bytes are passed as hexadecimal strings.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "framework/base/SchemaVersion.h"
#include "platform/Text.h"

struct HARTStatus;

// The first FDT version that supports system tags and burst flags.
inline constexpr SchemaVersion c_fdtVersion121{1, 2, 1, 0};

inline constexpr std::u16string_view c_hartProtocolId = u"036D1498-387B-11D4-86E1-00E0987270B9";

class CHartXMLBuilder
{
public:
    // Sets the FDT version of the receiver. The documents omit attributes from later versions.
    void SetSchemaVersion(const SchemaVersion& version) { m_receiverVersion = version; }

    Text BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag) const;
    Text BuildDisconnectRequest(std::u16string_view communicationReference) const;
    Text BuildDataExchangeRequest(std::uint8_t command, std::u16string_view communicationReference,
                                  std::u16string_view hexBytes) const;
    Text BuildAbort(std::u16string_view communicationReference) const;

    Text BuildConnectResponse(std::u16string_view tag, std::uint8_t preambles, bool isPrimaryMaster,
                              std::u16string_view communicationReference, std::uint8_t shortAddress) const;
    Text BuildDisconnectResponse(std::u16string_view communicationReference) const;
    Text BuildDataExchangeResponse(std::uint8_t command, std::u16string_view communicationReference,
                                   const HARTStatus& status, std::u16string_view hexBytes, bool isBurstFrame) const;

    static Text BuildCommunicationError(FdtCommunicationError error, std::u16string_view tag);

protected:
    static Text BuildDocument(std::u16string_view content);
    static Text BuildElement(std::u16string_view name, std::u16string_view attributes,
                             std::u16string_view content = {});

    // Returns an empty string if the receiver's FDT version is older than 1.2.1.
    Text BuildSystemTagAttribute(std::u16string_view systemTag) const;

private:
    SchemaVersion m_receiverVersion;
};
