// Builds the XML document that the frame application uses to print a device's values.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Xml.h"

class CDocumentation
{
public:
    // Starts a new document whose outermost list is called `listName`.
    void Initialize(std::u16string_view title, std::u16string_view name, std::u16string_view vendor,
                    std::u16string_view version, std::u16string_view date, std::u16string_view listName);

    void PushVariableList(std::u16string_view name); // Opens a list inside the current list.
    void PopVariableList();                          // Returns to the enclosing list.
    void AddDocumentVariable(std::u16string_view name, std::u16string_view display,
                             FdtStatusFlag flag = FdtStatusFlag::None);

    // These functions change the variable that was added last. They throw CBaseException if no variable has been added
    // since the last PushVariableList() or PopVariableList() call.
    void SetStatusFlag(FdtStatusFlag flag);
    void AddUnit(std::u16string_view unit);
    void AddRange(std::u16string_view lower, std::u16string_view upper);

    Text GetXML() const;

private:
    XmlDocument m_document;
    XmlNode m_currentList;
    XmlNode m_lastVariable; // Null after PushVariableList() or PopVariableList().
};
