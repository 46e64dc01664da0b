// Writes nested elements one after the other. No document of this program is written so.
#pragma once

#include "platform/Variant.h"
#include "platform/Xml.h"

class CXMLDocumentWriter
{
public:
    explicit CXMLDocumentWriter(XmlDocument document, XmlNode current = {}); // Without a current element, at the top.

    void OpenElement(std::u16string_view name, std::u16string_view uri); // Below the current one; then it is current.
    void AppendElement(std::u16string_view name);                        // The same without a namespace.
    void SetAttribute(std::u16string_view name, const Variant& value);
    void CloseElement(); // Its parent is current again.

private:
    XmlDocument m_document;
    XmlNode m_current;
};
