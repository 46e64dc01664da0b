/*
 * Builds small element trees in the FDT data types namespace, which the caller then inserts into
 * its own document.
 */
#include "framework/data/FdtElements.h"

#include "framework/base/NamespaceManager.h"

XmlNode AppendNestedFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names)
{
    // Each new element becomes the parent of the next: for fdt:LowerRange and fdt:NumberData, the
    // number element ends up inside the bound and is returned. With no names, `parent` itself is
    // returned.
    for (const std::u16string_view name : names)
        parent = parent.Append(XmlNode::CreateElement(name, c_fdtDataTypesNamespace));
    return parent;
}

XmlNode MakeUnitElement(std::u16string_view unit)
{
    XmlNode element = XmlNode::CreateElement(u"fdt:Unit", c_fdtDataTypesNamespace);
    const XmlNode entry =
        AppendNestedFdtElements(element, {u"fdt:EnumeratorVariable", u"fdt:Variable", u"fdt:EnumeratorEntry"});
    entry.SetAttribute(u"index", u"1");
    entry.SetAttribute(u"name", unit);
    return element;
}

XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper)
{
    XmlNode range = XmlNode::CreateElement(u"fdt:Range", c_fdtDataTypesNamespace);
    AppendNestedFdtElements(range, {u"fdt:LowerRange", u"fdt:NumberData"}).SetAttribute(u"number", lower);
    AppendNestedFdtElements(range, {u"fdt:UpperRange", u"fdt:NumberData"}).SetAttribute(u"number", upper);
    return range;
}
