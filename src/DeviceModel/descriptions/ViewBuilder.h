// Creates ViewData documents. A ViewData document describes the controls in a view that show a parameter or start a
// device method. The tag of such a control is the id of the parameter or the name of the method. Other controls are
// skipped.
//
// Thread-safe. No function throws.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <optional>

class IOperations;

class IViewBuilder
{
public:
    virtual ~IViewBuilder() = default;

    // Describe the controls in the ListOfControls document `controls`, or all controls in one view of `layout`.
    virtual Text GetViewData(const IVirtualMemory& store, std::u16string_view controls) = 0;
    virtual Text GetViewData(const IVirtualMemory& store, std::u16string_view layout, std::uint32_t view) = 0;

    // If `descriptions` is null, the descriptions of all parameters are empty.
    virtual void SetParameterDescriptionBuilder(IParameterDescriptionBuilder* descriptions) = 0;
};

class CViewBuilder final : public IViewBuilder
{
public:
    CViewBuilder(IParameterDescriptionBuilder* descriptions, const IOperations* operations)
        : m_descriptionBuilder(descriptions),
          m_operations(operations)
    {
    }

    Text GetViewData(const IVirtualMemory& store, std::u16string_view controls) override;
    Text GetViewData(const IVirtualMemory& store, std::u16string_view layout, std::uint32_t view) override;
    void SetParameterDescriptionBuilder(IParameterDescriptionBuilder* descriptions) override
    {
        m_descriptionBuilder = descriptions;
    }

private:
    Text DescribeControl(const IVirtualMemory& store, const Text& tag, bool isEnabled) const;
    Text DescribeMethodButton(const Text& name) const;

    IParameterDescriptionBuilder* m_descriptionBuilder;
    const IOperations* const m_operations; // Null if the device has no methods.
};

// Returns the parameter id in a control's tag, or nullopt if the tag is not a number.
std::optional<std::uint32_t> ParseParameterId(std::u16string_view tag);
