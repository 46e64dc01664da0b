// The namespace prefixes that can be used to select nodes of a document, such as "fdt" in "//fdt:DtmDeviceType".
#pragma once

#include "platform/Xml.h"

#include <vector>

// The namespace URI for the prefix "fdt".
inline constexpr std::u16string_view c_fdtDataTypes = u"x-schema:FDTDataTypesSchema.xml";

class CNamespaceManager
{
public:
    CNamespaceManager() = default; // Contains no prefixes.
    explicit CNamespaceManager(std::vector<XmlDocument::Prefix> prefixes) : m_prefixes(std::move(prefixes)) {}

    void AddNamespace(std::u16string_view prefix, std::u16string_view uri);
    void ApplyTo(XmlDocument document) const; // Does nothing if there are no prefixes.

private:
    std::vector<XmlDocument::Prefix> m_prefixes;
};

// The prefixes for the FDT schemas.
const CNamespaceManager& FdtNamespaces();
