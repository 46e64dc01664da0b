// An event for the frame's audit trail, as an XML document. Each Init function replaces the previous event.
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

    // Returns the event as XML. Throws CBaseException if you have not called an Init function, or if the document does
    // not match the FDT schema.
    Text GetXML() const;

private:
    XmlDocument m_document;
};
