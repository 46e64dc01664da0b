// The user who is working with the DTM, as last reported by the frame. Thread-safe.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Xml.h"

#include <mutex>

class SourceLocation;

class CUserInfo
{
public:
    // Throws CBaseException if the document is invalid, or if it contains no user information. A valid document without
    // user information still replaces the previous document.
    void LoadFromXML(std::u16string_view xml);

    FdtUserLevel GetUserLevel() const; // Returns Observer before the first load.

    // Throw CBaseException (NotInitialized) before the first load.
    bool IsAdministrator() const;
    bool IsOEMService() const;

private:
    bool IsAttributeSet(std::u16string_view attribute, const SourceLocation& location) const;

    XmlDocument GetDocument() const;

    mutable std::mutex m_mutex; // Guards m_document.
    XmlDocument m_document;
};
