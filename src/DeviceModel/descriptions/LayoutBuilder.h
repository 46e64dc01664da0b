// Reads the layouts of the user interfaces from an XML file. User interfaces that have no layout of their own use the
// layout without a ProgID. Thread-safe after Load(). Not used by the multiplexer.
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
    XmlDocument m_layouts;
};
