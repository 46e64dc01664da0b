// Reads the layouts of the user interfaces from an XML file. Thread-safe after Load().
#pragma once

#include "platform/Xml.h"

class ILayoutBuilder
{
public:
    virtual ~ILayoutBuilder() = default;

    virtual void Load(const std::filesystem::path& file) = 0; // Throws CBaseException on failure.

    // Returns the layout for `progId`. If there is none, returns the layout without a ProgID, which is the default.
    virtual Text GetLayoutDescription(std::u16string_view progId) const = 0;
};

class CLayoutBuilder final : public ILayoutBuilder
{
public:
    void Load(const std::filesystem::path& file) override;
    Text GetLayoutDescription(std::u16string_view progId) const override;

private:
    XmlDocument m_layouts;
};
