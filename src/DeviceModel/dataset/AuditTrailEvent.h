// An event for the frame application's audit trail, as an XML document. Each Init function replaces the previous event.
#pragma once

#include "platform/Xml.h"

class CAuditTrailEvent
{
public:
    enum class Kind
    {
        Function,
        Variable,
        DeviceStatus
    };

    void Init(Kind kind); // Creates an event with empty attributes.
    void InitFunctionEvent(std::u16string_view text);
    void InitVariableEvent(std::u16string_view name, std::u16string_view oldValue, std::u16string_view newValue);

    // Throws CBaseException if no Init function was called, or if the XML does not match the FDT schema.
    Text GetXML() const;

private:
    XmlDocument m_document;
};
