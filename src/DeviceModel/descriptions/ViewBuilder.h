// Creates ViewData documents, which describe the controls in a view. Thread-safe, and never throws.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <optional>

class IOperations;

class IViewBuilder
{
public:
    virtual ~IViewBuilder() = default;

    // `controlListXml` is a ListOfControls document, and `layoutXml` is a UILayoutDescription document.
    virtual Text GetViewData(const IVirtualMemory& store, std::u16string_view controlListXml) = 0;
    virtual Text GetViewData(const IVirtualMemory& store, std::u16string_view layoutXml, std::uint32_t viewId) = 0;

    // Without a builder, all parameter descriptions are empty.
    virtual void SetParameterDescriptionBuilder(IParameterDescriptionBuilder* builder) = 0;
};

class CViewBuilder final : public IViewBuilder
{
public:
    CViewBuilder(IParameterDescriptionBuilder* builder, const IOperations* operations)
        : m_descriptionBuilder(builder),
          m_methodRunner(operations)
    {
    }

    Text GetViewData(const IVirtualMemory& store, std::u16string_view controlListXml) override;
    Text GetViewData(const IVirtualMemory& store, std::u16string_view layoutXml, std::uint32_t viewId) override;
    void SetParameterDescriptionBuilder(IParameterDescriptionBuilder* builder) override
    {
        m_descriptionBuilder = builder;
    }

private:
    // Returns an empty string if `tag` is neither a parameter id nor the name of a device method.
    Text DescribeControl(const IVirtualMemory& store, const Text& tag, bool isEnabled) const;
    Text DescribeMethodButton(const Text& name) const;

    IParameterDescriptionBuilder* m_descriptionBuilder;
    const IOperations* const m_methodRunner; // Null if there are no device methods.
};

// A control's tag is a parameter id or a device method's name. Returns nullopt for a name.
std::optional<std::uint32_t> ParseParameterId(std::u16string_view tag);
