#include "framework/frame/UserInfo.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

void CUserInfo::LoadFromXML(std::u16string_view xml)
try {
    m_document = GetXMLLoader().LoadFromString(xml, true, FdtNamespaces());
    CXMLLoader::CheckNamespace(m_document, u"x-schema:FDTUserInformationSchema.xml");
} catch (...) {
    RethrowException(u"CUserInfo::LoadFromXML");
}

FdtUserLevel CUserInfo::GetUserLevel() const
{
    if (!m_document) return FdtUserLevel::Observer;
    return TextToUserLevel(CXMLUtilities::GetNodeValue(m_document, u"//@userLevel"));
}

bool CUserInfo::IsSet(std::u16string_view attribute, const SourceLocation& location) const
{
    if (!m_document) throw CBaseException(location, BaseErrorCode::NotInitialized);
    return CXMLUtilities::GetNodeValue(m_document, attribute) == u"1";
}

bool CUserInfo::IsAdministrator() const { return IsSet(u"//@administrator", u"CUserInfo::IsAdministrator"); }
bool CUserInfo::IsOEMService() const { return IsSet(u"//@oemService", u"CUserInfo::IsOEMService"); }
