#include "framework/data/StringObject.h"

#include "platform/Xml.h"

void CStringObject::SetValue(std::u16string_view value)
{
    if (value == m_value) return;
    m_value = value;
    m_isDirty = true;
}

void CStringObject::ReadFromXML(std::u16string_view xml)
{
    // Older data sets contain the text in a <StringObject> element.
    const XmlLoadResult load = LoadXml(xml);
    const XmlNode element = load ? load.document.SelectOne(u"//StringObject") : XmlNode();
    m_value = element ? element.InnerText() : Text(xml);
    m_isDirty = false;
}
