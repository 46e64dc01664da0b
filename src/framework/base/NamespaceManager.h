// A list of namespace prefixes for XML paths, such as "fdt" in "//fdt:DtmDeviceType".
#pragma once

#include "platform/Xml.h"

#include <vector>

// The namespace URI for the prefix "fdt".
inline constexpr std::u16string_view c_fdtDataTypesNamespace = u"x-schema:FDTDataTypesSchema.xml";

class CNamespaceManager
{
public:
    CNamespaceManager() = default; // Contains no prefixes.
    explicit CNamespaceManager(std::vector<XmlDocument::PrefixDeclaration> prefixes) : m_prefixes(std::move(prefixes))
    {
    }

    void AddNamespace(std::u16string_view prefix, std::u16string_view uri);

    // Makes the prefixes in this object available to XPath queries on `document`, replacing any earlier prefixes. Does
    // nothing if this object contains no prefixes.
    void ApplyTo(XmlDocument document) const;

private:
    std::vector<XmlDocument::PrefixDeclaration> m_prefixes;
};

// Returns the prefixes for the FDT schemas, such as "fdt" and "appId".
const CNamespaceManager& GetFdtNamespaces();
