// Reads the layouts of the user interfaces from an XML file. Thread-safe after Load() has returned.
#pragma once

#include "platform/Xml.h"

class ILayoutBuilder
{
public:
    virtual ~ILayoutBuilder() = default;

    virtual void Load(const std::filesystem::path& file) = 0; // Throws CBaseException on failure.

    // Returns the layout of the user interface `progId`, or the default layout if there is none.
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
