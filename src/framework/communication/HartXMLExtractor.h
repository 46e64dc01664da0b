// Reads the XML documents that DTMs exchange for HART communication. The counterpart of CHartXMLBuilder.
#pragma once

#include "platform/Xml.h"

struct HARTStatus;

class CHartXMLExtractor
{
public:
    void LoadXML(std::u16string_view xml);

    // These functions throw CBaseException if a required node is missing, and ComError if a number is not a valid byte.
    XmlNode GetNode(std::u16string_view path, bool mustExist) const;
    Text GetByteArray() const; // Returns a hexadecimal string, or an empty string if there is no data.
    std::uint8_t GetCommandNumber() const;
    Text GetCommunicationReference() const;
    std::uint8_t GetShortAddress() const;
    HARTStatus GetStatusBytes() const;

private:
    std::uint8_t GetByte(std::u16string_view path) const;

    XmlDocument m_document;
};
