// Reads the XML documents that DTMs exchange for HART communication. The counterpart of CHartXMLBuilder.
#pragma once

#include "platform/Xml.h"

struct HARTStatus;

class CHartXMLExtractor
{
public:
    void LoadXML(std::u16string_view xml);

    // These functions throw CBaseException if a required node is missing, and ComError if a value is not a number from
    // 0 to 255.
    XmlNode GetNode(std::u16string_view path, bool mustExist) const;
    Text GetByteArray() const; // A hexadecimal string. Empty if the document contains no data.
    std::uint8_t GetCommandNumber() const;
    Text GetCommunicationReference() const;
    std::uint8_t GetShortAddress() const;
    HARTStatus GetStatusBytes() const;

private:
    std::uint8_t GetByte(std::u16string_view path) const;

    XmlDocument m_document;
};
