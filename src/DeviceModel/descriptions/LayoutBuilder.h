// Reads the layouts of the user interfaces from an XML file. A layout with a ProgID belongs to the user interface with
// this ProgID. A layout without a ProgID is used for all other user interfaces. Thread-safe after Load().
//
// The multiplexer has no layout file. CMenuBuilder creates its layouts.
#pragma once

#include "platform/Xml.h"

class ILayoutBuilder
{
public:
    virtual ~ILayoutBuilder() = default;

    virtual void Load(const std::filesystem::path& file) = 0;                // Throws CBaseException on failure.
    virtual Text GetLayoutDescription(std::u16string_view progId) const = 0; // In the user's language.
};

class CLayoutBuilder final : public ILayoutBuilder
{
public:
    void Load(const std::filesystem::path& file) override;
    Text GetLayoutDescription(std::u16string_view progId) const override;

private:
    XmlDocument m_document;
};
