// Reads the documents that CHartXMLBuilder and its peers write. It keeps the last one that could be loaded.
#pragma once

#include "platform/Xml.h"

struct HARTStatus;

class CHartXMLExtractor
{
public:
    void LoadXML(std::u16string_view xml); // Throws CBaseException InvalidXml.

    // Throw CBaseException NotInitialized before the first load and MissingAttribute for what must be there but is not;
    // ComError for a number that is none, or above 255.
    XmlNode GetNode(std::u16string_view path, bool mustExist) const;
    Text GetByteArray() const; // As hexadecimal text; empty if there is none.
    std::uint8_t GetCommandNumber() const;
    Text GetCommunicationReference() const;
    std::uint8_t GetShortAddress() const;
    HARTStatus GetStatusBytes() const;

private:
    std::uint8_t GetByte(std::u16string_view path) const;

    XmlDocument m_document;
};
