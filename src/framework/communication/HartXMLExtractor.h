// Reads the XML documents that DTMs exchange for HART communication. The counterpart of CHartXMLBuilder.
#pragma once

#include "platform/Xml.h"

struct HARTStatus;

class CHartXMLExtractor
{
public:
    // Loads a document. If `xml` is invalid, throws CBaseException (InvalidXml) and keeps the previous document.
    void LoadXML(std::u16string_view xml);

    // The functions below can throw these exceptions:
    //
    //     CBaseException (NotInitialized)     no document is loaded
    //     CBaseException (MissingAttribute)   a required node is missing
    //     ComError                            a value is not a number from 0 to 255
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
