// The prefixes that a document's selections may use, such as "fdt" in "//fdt:DtmDeviceType".
#pragma once

#include "platform/Xml.h"

#include <vector>

// What "fdt:" stands for.
inline constexpr std::u16string_view c_fdtDataTypes = u"x-schema:FDTDataTypesSchema.xml";

class CNamespaceManager
{
public:
    CNamespaceManager() = default; // None.
    explicit CNamespaceManager(std::vector<XmlDocument::Prefix> prefixes) : m_prefixes(std::move(prefixes)) {}

    void AddNamespace(std::u16string_view prefix, std::u16string_view uri);
    void ApplyTo(XmlDocument document) const; // Leaves the document alone if there is no prefix to declare.

private:
    std::vector<XmlDocument::Prefix> m_prefixes;
};

// Those of the FDT schemas.
const CNamespaceManager& FdtNamespaces();
