/*
 * Builds a device documentation document step by step from a fixed XML template. Initialize() must
 * run first, because it loads the template and makes its outermost DocumentVariables element the
 * current list. After that, two cursors carry the state between calls: new lists and variables go
 * into the current list, while units, ranges and status flags go to the last variable. Opening or
 * closing a list clears the last variable, so a detail cannot land on a variable from another
 * list.
 */
#include "framework/data/Documentation.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/data/FdtElements.h"

namespace {
constexpr std::u16string_view c_template =
    u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMDocumentationSchema.xml' "
    u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' title=''>"
    u"<fdt:VersionInformation name='' vendor='' version='' date=''/><DocumentVariables fdt:name=''/></FDT>";

// The schema requires the elements in a fixed order. Each array names the elements that must come before a new
// variable, list or range.
constexpr std::u16string_view c_elementsBeforeVariables[] = {u"DocumentVariables", u"DocumentVariable"};
// Takes just "DocumentVariables", so a nested list goes after its sibling lists but ahead of the
// variables, even if variables were added first.
constexpr std::span c_elementsBeforeLists = std::span(c_elementsBeforeVariables).first(1);
constexpr std::u16string_view c_elementsBeforeRanges[] = {u"Unit"};

XmlNode CreateNamedElement(std::u16string_view element, std::u16string_view name)
{
    XmlNode node = XmlNode::CreateElement(element, u"x-schema:DTMDocumentationSchema.xml");
    node.SetAttribute(u"fdt:name", name, c_fdtDataTypesNamespace);
    return node;
}

XmlNode RequireNode(const XmlNode& node, const SourceLocation& location)
{
    if (!node) throw CBaseException(location, BaseErrorCode::NotInitialized);
    return node;
}
} // namespace

void CDocumentation::Initialize(std::u16string_view title, std::u16string_view name, std::u16string_view vendor,
                                std::u16string_view version, std::u16string_view date, std::u16string_view listName)
{
    m_document = GetXMLLoader().LoadFromString(c_template, true);
    const std::pair<std::u16string_view, std::u16string_view> values[] = {
        {u"/FDT/@title", title},
        {u"/FDT/fdt:VersionInformation/@name", name},
        {u"/FDT/fdt:VersionInformation/@vendor", vendor},
        {u"/FDT/fdt:VersionInformation/@version", version},
        {u"/FDT/fdt:VersionInformation/@date", date},
        {u"/FDT/DocumentVariables/@fdt:name", listName},
    };
    for (const auto& [path, value] : values)
        CXMLUtilities::SetNodeValue(m_document, path, value);
    // The template holds exactly one DocumentVariables element at this point, so the search finds
    // the outermost list.
    m_currentList = m_document.SelectOne(u"//DocumentVariables");
    m_lastVariable = {};
}

void CDocumentation::PushVariableList(std::u16string_view name)
{
    const XmlNode list = CreateNamedElement(u"DocumentVariables", name);
    CXMLUtilities::AddChildNodeAfter(RequireNode(m_currentList, u"CDocumentation::PushVariableList"), list,
                                     c_elementsBeforeLists);
    m_currentList = list;
    m_lastVariable = {};
}

void CDocumentation::PopVariableList()
{
    m_lastVariable = {};
    // The parent of the outermost list is FDT, whose name differs, so a surplus call stays on the
    // outermost list. Before Initialize() the null check skips the step.
    if (m_currentList && m_currentList.Parent().Name() == m_currentList.Name()) m_currentList = m_currentList.Parent();
}

void CDocumentation::AddDocumentVariable(std::u16string_view name, std::u16string_view display, FdtStatusFlag flag)
{
    const XmlNode variable = CreateNamedElement(u"DocumentVariable", name);
    variable.SetAttribute(u"fdt:display", display, c_fdtDataTypesNamespace);
    CXMLUtilities::AddChildNodeAfter(RequireNode(m_currentList, u"CDocumentation::AddDocumentVariable"), variable,
                                     c_elementsBeforeVariables);
    // Must be set before SetStatusFlag(), which works on m_lastVariable.
    m_lastVariable = variable;
    SetStatusFlag(flag);
}

void CDocumentation::SetStatusFlag(FdtStatusFlag flag)
{
    const XmlNode variable = RequireNode(m_lastVariable, u"CDocumentation::SetStatusFlag");
    // None writes no attribute, and it does not remove a flag that was set earlier.
    if (flag != FdtStatusFlag::None)
        variable.SetAttribute(u"fdt:statusFlag", StatusFlagToText(flag), c_fdtDataTypesNamespace);
}

void CDocumentation::AddUnit(std::u16string_view unit)
{
    const XmlNode variable = RequireNode(m_lastVariable, u"CDocumentation::AddUnit");
    if (unit.empty()) return;
    // Placed first so that the unit precedes fdt:Ranges even if AddRange() was called before.
    CXMLUtilities::AddChildNode(variable, MakeUnitElement(unit), CXMLUtilities::Place::First);
}

void CDocumentation::AddRange(std::u16string_view lower, std::u16string_view upper)
{
    const XmlNode variable = RequireNode(m_lastVariable, u"CDocumentation::AddRange");
    // One bound is enough: "0" and "" still add a range, whose upper number is empty.
    if (lower.empty() && upper.empty()) return;
    // Further ranges of the same variable share one fdt:Ranges element.
    XmlNode ranges = variable.SelectOne(u"fdt:Ranges");
    if (!ranges) {
        ranges = XmlNode::CreateElement(u"fdt:Ranges", c_fdtDataTypesNamespace);
        CXMLUtilities::AddChildNodeAfter(variable, ranges, c_elementsBeforeRanges);
    }
    ranges.Append(MakeRangeElement(lower, upper));
}

Text CDocumentation::GetXML() const { return m_document ? m_document.ToXml() : Text(); }
