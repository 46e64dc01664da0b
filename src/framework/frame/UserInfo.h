// The user who is working with the DTM, as reported by the frame application. Thread-safe.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Xml.h"

#include <mutex>

class SourceLocation;

class CUserInfo
{
public:
    void LoadFromXML(std::u16string_view xml);
    FdtUserLevel GetUserLevel() const; // Returns Observer if no document has been loaded.

    // These functions throw CBaseException (NotInitialized) if no document has been loaded.
    bool IsAdministrator() const;
    bool IsOEMService() const;

private:
    bool IsAttributeSet(std::u16string_view attribute, const SourceLocation& location) const;

    XmlDocument GetDocument() const;

    mutable std::mutex m_mutex; // Guards m_document.
    XmlDocument m_document;
};
