// Reads the XML documents that DTMs exchange for HART communication. See CHartXMLBuilder.
#pragma once

#include "platform/Xml.h"

struct HARTStatus;

class CHartXMLExtractor
{
public:
    // Throws CBaseException (InvalidXml) if the document cannot be loaded. The previous document is then kept.
    void LoadXML(std::u16string_view xml);

    // The functions below throw CBaseException if no document has been loaded (NotInitialized) or if a required node is
    // missing (MissingAttribute). They throw ComError if a numeric value is not in the range 0 to 255.
    XmlNode GetNode(std::u16string_view path, bool mustExist) const;
    Text GetByteArray() const; // Returns a hexadecimal string, which is empty if the document contains no data.
    std::uint8_t GetCommandNumber() const;
    Text GetCommunicationReference() const;
    std::uint8_t GetShortAddress() const;
    HARTStatus GetStatusBytes() const;

private:
    std::uint8_t GetByte(std::u16string_view path) const;

    XmlDocument m_document;
};
