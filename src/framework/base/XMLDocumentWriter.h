// Builds an XML document element by element.
#pragma once

#include "platform/Variant.h"
#include "platform/Xml.h"

class CXMLDocumentWriter
{
public:
    // The first new element is added to `current`, or becomes the root element if `current` is null.
    explicit CXMLDocumentWriter(XmlDocument document, XmlNode current = {});

    // These functions add a child to the current element. The child then becomes the current element.
    void OpenElement(std::u16string_view name, std::u16string_view uri);
    void AppendElement(std::u16string_view name); // Without a namespace.

    void SetAttribute(std::u16string_view name, const Variant& value);
    void CloseElement(); // Makes the parent the current element again.

private:
    XmlDocument m_document;
    XmlNode m_current;
};
