// Writes a device's values for print, in lists that may be nested. New variables and lists go into the current list.
// Operations without the list or variable that they need throw CBaseException 528.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Xml.h"

class CDocumentation
{
public:
    // Begins a new document, whose top list is the current one.
    void Initialize(std::u16string_view title, std::u16string_view name, std::u16string_view vendor,
                    std::u16string_view version, std::u16string_view date, std::u16string_view listName);

    void PushVariableList(std::u16string_view name); // A new list is current until it is popped.
    void PopVariableList();                          // The top list stays.

    void AddDocumentVariable(std::u16string_view name, std::u16string_view display,
                             FdtStatusFlag flag = FdtStatusFlag::None);

    // For the variable that was added last.
    void SetStatusFlag(FdtStatusFlag flag);
    void AddUnit(std::u16string_view unit);
    void AddRange(std::u16string_view lower, std::u16string_view upper);

    Text GetXML() const; // Empty before Initialize.

private:
    XmlDocument m_document;
    XmlNode m_list;
    XmlNode m_variable;
};
