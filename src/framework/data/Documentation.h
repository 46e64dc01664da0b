// Builds the XML document that the frame application uses to print a device's values.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Xml.h"

class CDocumentation
{
public:
    // Starts a new document and opens its outermost list, `listName`. Must be called before adding anything.
    void Initialize(std::u16string_view title, std::u16string_view name, std::u16string_view vendor,
                    std::u16string_view version, std::u16string_view date, std::u16string_view listName);

    void PushVariableList(std::u16string_view name); // Opens a new list inside the list that is currently open.

    // Closes the list that was opened last. The outermost list always stays open.
    void PopVariableList();

    // Adds a variable to the list that is currently open.
    void AddDocumentVariable(std::u16string_view name, std::u16string_view display,
                             FdtStatusFlag flag = FdtStatusFlag::None);

    // These functions change the variable that was added last. Call AddDocumentVariable() first, and again after
    // PushVariableList() or PopVariableList(). Otherwise, these functions throw CBaseException.
    void SetStatusFlag(FdtStatusFlag flag);
    void AddUnit(std::u16string_view unit);
    void AddRange(std::u16string_view lower, std::u16string_view upper);

    Text GetXML() const; // Returns an empty string if Initialize() has not been called.

private:
    XmlDocument m_document;
    XmlNode m_currentList;
    XmlNode m_lastVariable; // Null after PushVariableList() or PopVariableList().
};
