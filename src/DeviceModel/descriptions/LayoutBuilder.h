// Reads the layouts of the user interfaces from an XML file. The layout without a ProgID is the default for all user
// interfaces that are not in the file.
//
// Thread-safe after Load(). Not used by the multiplexer.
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
