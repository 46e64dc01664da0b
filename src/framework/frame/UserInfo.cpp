#include "framework/frame/UserInfo.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

void CUserInfo::LoadFromXML(std::u16string_view xml)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, true, GetFdtNamespaces());
    // The document contains the user's access rights. Replace the old document before checking the type of the new
    // document, so that the user loses the old rights even if the type is wrong.
    {
        const std::scoped_lock lock(m_mutex);
        m_document = document;
    }
    CXMLLoader::CheckNamespace(document, u"x-schema:FDTUserInformationSchema.xml");
} catch (...) {
    RethrowException(u"CUserInfo::LoadFromXML");
}

XmlDocument CUserInfo::GetDocument() const
{
    const std::scoped_lock lock(m_mutex);
    return m_document;
}

FdtUserLevel CUserInfo::GetUserLevel() const
{
    const XmlDocument document = GetDocument();
    if (!document) return FdtUserLevel::Observer;
    return TextToUserLevel(CXMLUtilities::GetNodeValue(document, u"//@userLevel"));
}

bool CUserInfo::IsAttributeSet(std::u16string_view attribute, const SourceLocation& location) const
{
    const XmlDocument document = GetDocument();
    if (!document) throw CBaseException(location, BaseErrorCode::NotInitialized);
    return CXMLUtilities::GetNodeValue(document, attribute) == u"1";
}

bool CUserInfo::IsAdministrator() const { return IsAttributeSet(u"//@administrator", u"CUserInfo::IsAdministrator"); }
bool CUserInfo::IsOEMService() const { return IsAttributeSet(u"//@oemService", u"CUserInfo::IsOEMService"); }
