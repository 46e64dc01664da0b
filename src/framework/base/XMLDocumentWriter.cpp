/*
 * Builds the tree at a cursor, m_current, which moves down to each new element and back up when
 * that element is closed.
 */
#include "framework/base/XMLDocumentWriter.h"

#include <utility>

CXMLDocumentWriter::CXMLDocumentWriter(XmlDocument document, XmlNode current)
    : m_document(std::move(document)),
      m_current(std::move(current))
{
}

void CXMLDocumentWriter::OpenElement(std::u16string_view name, std::u16string_view uri)
{
    XmlNode& parent = m_current ? m_current : m_document;
    m_current = parent.Append(XmlNode::CreateElement(name, uri));
}

void CXMLDocumentWriter::AppendElement(std::u16string_view name) { OpenElement(name, {}); }

void CXMLDocumentWriter::SetAttribute(std::u16string_view name, const Variant& value)
{
    m_current.SetAttribute(name, VariantToText(value));
}

void CXMLDocumentWriter::CloseElement()
{
    if (!m_current) return;
    m_current = m_current.Parent();
    // The root element's parent is the document, which is not an element. Resetting the cursor to
    // null keeps SetAttribute() and CloseElement() from treating the document as an open element.
    if (m_current && m_current.Kind() != XmlNode::Type::Element) m_current = {};
}
