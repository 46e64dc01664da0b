// Creates the event documents for the audit trail. Each Init function starts a new document.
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

    void Init(Kind kind); // Creates an event with empty values.
    void InitFunctionEvent(std::u16string_view display);
    void InitVariableEvent(std::u16string_view name, std::u16string_view oldValue, std::u16string_view newValue);

    // Throws CBaseException with the error code NotInitialized if there is no document yet, or InvalidXml if the
    // document does not match the schema.
    Text GetXML() const;

private:
    XmlDocument m_document;
};
