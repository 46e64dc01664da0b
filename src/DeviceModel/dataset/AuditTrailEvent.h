// Writes the documents of the audit trail. Each Init begins a new one.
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

    void Init(Kind kind); // With empty values.
    void InitFunctionEvent(std::u16string_view display);
    void InitVariableEvent(std::u16string_view name, std::u16string_view oldValue, std::u16string_view newValue);

    // Throws CBaseException: NotInitialized without a document, InvalidXml for one that the frame would not accept.
    Text GetXML() const;

private:
    XmlDocument m_document;
};
