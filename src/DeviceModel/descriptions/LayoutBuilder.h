// Layouts that stand in a file: one for each user interface, by its ProgID, and one without for all others. Once it is
// loaded any thread may ask. The multiplexer has none.
#pragma once

#include "platform/Xml.h"

class ILayoutBuilder
{
public:
    virtual ~ILayoutBuilder() = default;

    virtual void Load(const std::filesystem::path& file) = 0;                // Throws CBaseException.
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
