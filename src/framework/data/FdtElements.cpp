#include "framework/data/FdtElements.h"

#include "framework/base/NamespaceManager.h"

XmlNode AppendFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names)
{
    for (const std::u16string_view name : names)
        parent = parent.Append(XmlNode::Element(name, c_fdtDataTypes));
    return parent;
}

XmlNode MakeUnitElement(std::u16string_view unit)
{
    XmlNode element = XmlNode::Element(u"fdt:Unit", c_fdtDataTypes);
    const XmlNode entry =
        AppendFdtElements(element, {u"fdt:EnumeratorVariable", u"fdt:Variable", u"fdt:EnumeratorEntry"});
    entry.SetAttribute(u"index", u"1");
    entry.SetAttribute(u"name", unit);
    return element;
}

XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper)
{
    XmlNode range = XmlNode::Element(u"fdt:Range", c_fdtDataTypes);
    AppendFdtElements(range, {u"fdt:LowerRange", u"fdt:NumberData"}).SetAttribute(u"number", lower);
    AppendFdtElements(range, {u"fdt:UpperRange", u"fdt:NumberData"}).SetAttribute(u"number", upper);
    return range;
}
