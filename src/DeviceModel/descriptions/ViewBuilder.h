// Writes the ViewData document: the descriptions of all controls of a view, in one answer. A control stands for the
// parameter or the method that its tag names; what is neither gets no entry. Any thread may ask; nothing throws.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <optional>

class IOperations;

class IViewBuilder
{
public:
    virtual ~IViewBuilder() = default;

    // For the controls of a ListOfControls document, and for those of a view in a layout.
    virtual Text GetViewData(const IVirtualMemory& store, std::u16string_view controls) = 0;
    virtual Text GetViewData(const IVirtualMemory& store, std::u16string_view layout, std::uint32_t view) = 0;

    virtual void SetParameterDescriptionBuilder(IParameterDescriptionBuilder* descriptions) = 0; // Null: empty entries.
};

class CViewBuilder final : public IViewBuilder
{
public:
    CViewBuilder(IParameterDescriptionBuilder* descriptions, const IOperations* operations)
        : m_descriptions(descriptions),
          m_operations(operations)
    {
    }

    Text GetViewData(const IVirtualMemory& store, std::u16string_view controls) override;
    Text GetViewData(const IVirtualMemory& store, std::u16string_view layout, std::uint32_t view) override;
    void SetParameterDescriptionBuilder(IParameterDescriptionBuilder* descriptions) override
    {
        m_descriptions = descriptions;
    }

private:
    Text DescribeControl(const IVirtualMemory& store, const Text& tag, bool isEnabled) const;
    Text DescribeMethod(const Text& name) const;

    IParameterDescriptionBuilder* m_descriptions;
    const IOperations* const m_operations; // Null: a device without methods.
};

// The number that a tag consists of. Nothing if it is something else.
std::optional<std::uint32_t> TagToId(std::u16string_view tag);
