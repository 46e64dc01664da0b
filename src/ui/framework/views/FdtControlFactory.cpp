#include "ui/framework/views/FdtControlFactory.h"

#include "common/Conversions.h"
#include "ui/framework/controls/FdtTextControl.h"
#include "ui/framework/views/GlobalUtilities.h"

namespace {

using Element = const XmlNode&;

int ReadLenient(Element element, std::u16string_view path, std::u16string_view otherwise)
{
    return static_cast<int>(CGlobalUtilities::ToULong(CGlobalUtilities::GetNodeValue(element, path, otherwise)));
}
int ReadStrict(Element element, std::u16string_view path, std::u16string_view otherwise)
{
    return CConversions::to_long(CGlobalUtilities::GetNodeValue(element, path, otherwise));
}

std::unique_ptr<CFdtControlBase> CreateTextControl(Element element, IApplicationView& view, CUIController& controller)
{
    using Factory = CFdtControlFactory;
    auto control = std::make_unique<CFdtTextControl>(Factory::ReadControlId(element), view, &controller,
                                                     Factory::IsIconTooltipEnabled(element));
    if (const int width = Factory::ReadControlWidth(element); width >= 0) control->SetControlWidth(width);
    if (const int height = Factory::ReadControlHeight(element); height >= 0) control->SetControlHeight(height);
    if (const int lines = Factory::ReadLabelLines(element); lines > 1) control->SetLabelLines(lines);
    control->CreateControl();
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    control->SetLabel(Factory::ReadLabel(element));
    control->SetTag(Factory::ReadTag(element));
    control->SetUnit(Factory::ReadUnit(element));
    if (const QPoint place = Factory::ReadLocation(element); !place.isNull()) control->MoveTo(place.x(), place.y());
    if (const int length = Factory::ReadStringLength(element); length > 0) control->SetMaxLength(length);
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}

struct Kind
{
    const char16_t* element;
    std::unique_ptr<CFdtControlBase> (*create)(Element element, IApplicationView& view, CUIController& controller);
};
constexpr Kind c_kinds[] = {
    {u"FdtTextControl", CreateTextControl},
};

} // namespace

void CFdtControlFactory::SetCustomFactory(ICustomFdtControlFactory* factory)
{
    if (factory) m_customFactory = factory;
}

std::unique_ptr<CFdtControlBase> CFdtControlFactory::CreateControl(const XmlNode& element, IApplicationView& view,
                                                                   CUIController& controller)
{
    if (!element || element.Kind() != XmlNode::Type::Element) return nullptr;
    for (const Kind& kind : c_kinds)
        if (element.Name() == kind.element) return kind.create(element, view, controller);
    return m_customFactory ? m_customFactory->CreateControl(element, view, controller) : nullptr;
}

int CFdtControlFactory::ReadControlId(Element element)
{
    const int id = ReadLenient(element, u"./@controlId", u"0");
    return id != 0 ? id : NextControlId();
}

int CFdtControlFactory::NextControlId()
{
    static int s_next = 20000;
    return s_next++;
}

bool CFdtControlFactory::ReadEnabled(Element element)
{
    return CGlobalUtilities::GetNodeValue(element, u"./@enabled", u"1") == u"1";
}
Text CFdtControlFactory::ReadLabel(Element element)
{
    return CGlobalUtilities::GetNodeValue(element, u"./@label", u"");
}
Text CFdtControlFactory::ReadUnit(Element element) { return CGlobalUtilities::GetNodeValue(element, u"./@unit", u""); }
Text CFdtControlFactory::ReadTag(Element element) { return CGlobalUtilities::GetNodeValue(element, u"./@tag", u""); }
QPoint CFdtControlFactory::ReadLocation(Element element)
{
    return {ReadLenient(element, u".//Location/@x", u"0"), ReadLenient(element, u".//Location/@y", u"0")};
}
int CFdtControlFactory::ReadControlWidth(Element element)
{
    return ReadStrict(element, u"./OverwriteSize/@controlWidth", u"-1");
}
int CFdtControlFactory::ReadControlHeight(Element element)
{
    return ReadStrict(element, u"./OverwriteSize/@controlHeight", u"-1");
}
int CFdtControlFactory::ReadLabelLines(Element element)
{
    return ReadStrict(element, u"./OverwriteLabelLines/@labelLines", u"1");
}
int CFdtControlFactory::ReadStringLength(Element element) { return ReadStrict(element, u"./@stringLength", u"-1"); }
int CFdtControlFactory::ReadGroupType(Element element) { return ReadStrict(element, u"./@groupType", u"0"); }
bool CFdtControlFactory::IsIconTooltipEnabled(Element element)
{
    return CGlobalUtilities::GetNodeValue(element, u"//ApplicationArea/@enableIconTooltip", u"0") == u"1";
}
