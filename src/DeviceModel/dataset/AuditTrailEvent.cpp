/*
 * Builds an audit event in two steps: Init() parses an XML skeleton whose attributes are empty,
 * then the specific Init function fills them in the parsed document. GetXML() turns the document
 * back into text and validates it before handing it out. Caller text is set as an attribute value
 * and never becomes part of the string that is parsed.
 */
#include "DeviceModel/dataset/AuditTrailEvent.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

static std::u16string_view EventElement(CAuditTrailEvent::Kind kind)
{
    switch (kind) {
    case CAuditTrailEvent::Kind::Function:
        return u"<AuditTrailFunctionEvent fdt:display=''/>";
    case CAuditTrailEvent::Kind::Variable:
        return u"<AuditTrailVariableEvent fdt:name=''><ChangedFrom><AuditTrailVariable fdt:display=''/></ChangedFrom>"
               u"<ChangedTo><AuditTrailVariable fdt:display=''/></ChangedTo></AuditTrailVariableEvent>";
    case CAuditTrailEvent::Kind::DeviceStatus:
        return u"<AuditTrailDeviceStatusEvent fdt:statusFlag=''/>";
    }
    // Reached only for a value outside the enumeration, which leaves the AuditTrailEvent element
    // without content.
    return {};
}

void CAuditTrailEvent::Init(Kind kind)
{
    // The root declares the fdt prefix, which the attributes in the fragments from EventElement()
    // rely on.
    Text xml = u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMAuditTrailSchema.xml' "
               u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><AuditTrailEvent>";
    xml.append(EventElement(kind)).append(u"</AuditTrailEvent></FDT>");
    m_document = GetXMLLoader().LoadFromString(xml, false);
}

void CAuditTrailEvent::InitFunctionEvent(std::u16string_view text)
{
    Init(Kind::Function);
    CXMLUtilities::SetAttributeValue(m_document, u"//AuditTrailFunctionEvent", u"fdt:display", text);
}

void CAuditTrailEvent::InitVariableEvent(std::u16string_view name, std::u16string_view oldValue,
                                         std::u16string_view newValue)
{
    Init(Kind::Variable);
    CXMLUtilities::SetAttributeValue(m_document, u"//AuditTrailVariableEvent", u"fdt:name", name);
    // The old and the new value sit in elements of the same name, so the path needs the parent
    // element to tell them apart.
    CXMLUtilities::SetAttributeValue(m_document, u"//ChangedFrom/AuditTrailVariable", u"fdt:display", oldValue);
    CXMLUtilities::SetAttributeValue(m_document, u"//ChangedTo/AuditTrailVariable", u"fdt:display", newValue);
}

Text CAuditTrailEvent::GetXML() const
{
    if (!m_document) throw CBaseException(u"CAuditTrailEvent::GetXML", BaseErrorCode::NotInitialized);
    Text xml = m_document.ToXml();
    GetXMLLoader().Validate(u"CAuditTrailEvent::GetXML", xml, true);
    return xml;
}
