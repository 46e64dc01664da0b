// Who is working with the DTM, as the frame said last. Any thread may ask.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Xml.h"

#include <mutex>

class SourceLocation;

class CUserInfo
{
public:
    // Throws CBaseException for a document that does not pass the schema, and for one of another kind.
    void LoadFromXML(std::u16string_view xml);

    FdtUserLevel GetUserLevel() const; // Observer before the first load.

    // Throw CBaseException 528 before the first load.
    bool IsAdministrator() const;
    bool IsOEMService() const;

private:
    bool IsSet(std::u16string_view attribute, const SourceLocation& location) const;

    XmlDocument GetDocument() const;

    mutable std::mutex m_mutex; // Guards the document.
    XmlDocument m_document;
};
