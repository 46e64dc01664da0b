#include "DeviceModel/descriptions/ViewBuilder.h"

#include "DeviceModel/methods/IMethod.h"
#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "common/Conversions.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "platform/Numbers.h"

namespace {

constexpr std::u16string_view c_emptyViewData = u"<ViewData />";

bool HasPreEditAction(const IVirtualMemory& store, std::uint32_t id)
{
    if (!store.HasParameter(id)) return false;
    const auto* parameter = dynamic_cast<const CPrimitiveParameter*>(store.GetParameter(id));
    return parameter && parameter->GetPreEditAction() != 0;
}

} // namespace

std::optional<std::uint32_t> ParseParameterId(std::u16string_view tag)
{
    try {
        return ParseNumber<std::uint32_t>(tag);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

Text CViewBuilder::GetViewData(const IVirtualMemory& store, std::u16string_view controlListXml)
{
    try {
        const XmlDocument list = GetXMLLoader().LoadFromString(controlListXml, true);
        Text entries;
        bool hasPreEditAction = false;
        for (const XmlNode& control : list.Select(u"/ListOfControls/Control")) {
            const Text tag = control.AttributeValue(u"tag").value_or(Text());
            const std::optional<std::uint32_t> id = ParseParameterId(tag);
            hasPreEditAction |= id && HasPreEditAction(store, *id);
            entries += DescribeControl(store, tag, true);
        }
        return Text(u"<ViewData preEditActionFlag=\"") + (hasPreEditAction ? u"1" : u"0") + u"\">" + entries +
               u"</ViewData>";
    } catch (...) {
        LogException({});
        return Text(c_emptyViewData);
    }
}

Text CViewBuilder::GetViewData(const IVirtualMemory& store, std::u16string_view layoutXml, std::uint32_t viewId)
{
    try {
        const XmlDocument document = GetXMLLoader().LoadFromString(layoutXml, false);
        Text entries;
        if (const XmlNode found = document.SelectOne(u"//UILayoutDescription/ApplicationArea/GenericView[@viewId={}]",
                                                     {NumberToText(viewId)}))
            for (const XmlNode& tag : found.Select(u".//@tag"))
                try {
                    const Text isEnabled = CXMLUtilities::GetAttributeValue(tag.Parent(), u"", u"enabled");
                    entries +=
                        DescribeControl(store, tag.InnerText(), isEnabled.empty() || CConversions::to_bool(isEnabled));
                } catch (const std::exception&) {
                    // If `enabled` is not a valid bool, add only buttons that start a device method, because these
                    // buttons ignore `enabled`. For other controls, DescribeMethodButton() returns an empty string.
                    entries += DescribeMethodButton(tag.InnerText());
                }
        return u"<ViewData>" + entries + u"</ViewData>";
    } catch (...) {
        LogException({});
        return Text(c_emptyViewData);
    }
}

Text CViewBuilder::DescribeControl(const IVirtualMemory& store, const Text& tag, bool isEnabled) const
{
    const std::optional<std::uint32_t> id = ParseParameterId(tag);
    if (!id) return DescribeMethodButton(tag);
    return m_descriptionBuilder ? m_descriptionBuilder->GetParameterDescription(store, *id, isEnabled)
                                : u"<ControlData />";
}

Text CViewBuilder::DescribeMethodButton(const Text& name) const
try {
    const IMethod* method = m_methodRunner && !name.empty() ? m_methodRunner->GetMethodByName(name) : nullptr;
    if (!method) return {};

    const XmlNode entry = XmlNode::CreateElement(u"ControlData");
    entry.SetAttribute(u"tag", name);
    entry.SetAttribute(u"label", GetLanguageText(method->GetLabel()));
    entry.SetAttribute(u"name", {});
    entry.SetAttribute(u"tooltip", method->GetHelp().empty() ? Text() : GetLanguageText(method->GetHelp()));
    entry.SetAttribute(u"onlineMethod", u"1");
    return entry.ToXml();
} catch (const CBaseException&) {
    // There is no device method with this name. Without an entry, the button keeps the label from the layout.
    return {};
}
