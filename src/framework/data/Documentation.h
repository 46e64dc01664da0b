// Builds the XML document from which the frame prints the values of a device.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Xml.h"

class CDocumentation
{
public:
    // Starts a new document, whose top-level list becomes the current list. Without a document, functions that add
    // something throw CBaseException (NotInitialized).
    void Initialize(std::u16string_view title, std::u16string_view name, std::u16string_view vendor,
                    std::u16string_view version, std::u16string_view date, std::u16string_view listName);

    void PushVariableList(std::u16string_view name); // Adds a nested list and makes it the current list.
    void PopVariableList();                          // Returns to the enclosing list, if there is one.

    // Adds a variable to the current list.
    void AddDocumentVariable(std::u16string_view name, std::u16string_view display,
                             FdtStatusFlag flag = FdtStatusFlag::None);

    // These functions add details to the variable that was added last. Call them before PushVariableList() or
    // PopVariableList(), or they throw CBaseException (NotInitialized).
    void SetStatusFlag(FdtStatusFlag flag);
    void AddUnit(std::u16string_view unit);
    void AddRange(std::u16string_view lower, std::u16string_view upper);

    Text GetXML() const; // Returns an empty string if Initialize() has not been called.

private:
    XmlDocument m_document;
    XmlNode m_currentList;
    XmlNode m_lastVariable; // Null after PushVariableList() or PopVariableList().
};
