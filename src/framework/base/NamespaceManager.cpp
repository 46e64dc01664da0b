/*
 * Collects prefix declarations and hands them to an XML document in one step, so that XPath
 * queries can use the prefixes. The FDT prefixes live in one list that all callers share.
 */
#include "framework/base/NamespaceManager.h"

void CNamespaceManager::AddNamespace(std::u16string_view prefix, std::u16string_view uri)
{
    m_prefixes.push_back({Text(prefix), Text(uri)});
}

void CNamespaceManager::ApplyTo(XmlDocument document) const
{
    if (document && !m_prefixes.empty()) document.DeclarePrefixes(m_prefixes);
}

const CNamespaceManager& GetFdtNamespaces()
{
    // Allocated on the first call and never destroyed, so the reference stays valid even while
    // static objects are destroyed at exit.
    static const CNamespaceManager& namespaces = *new CNamespaceManager({
        {u"fdt", Text(c_fdtDataTypesNamespace)},
        {u"dtmInfo", u"x-schema:DTMInformationSchema.xml"},
        {u"fdtvers", u"x-schema:DTMInformationSchema.xml"},
        {u"dtminfo", u"x-schema:DTMInformationSchema.xml"},
        {u"fdtinfo", u"x-schema:DTMInformationSchema.xml"},
        {u"appId", u"x-schema:FDTApplicationIdSchema.xml"},
        {u"fdtappid", u"x-schema:FDTApplicationIdSchema.xml"},
        {u"func", u"x-schema:DTMFunctionsSchema.xml"},
        {u"ops", u"x-schema:FDTOperationPhaseSchema.xml"},
    });
    return namespaces;
}
