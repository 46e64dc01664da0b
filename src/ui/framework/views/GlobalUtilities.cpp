/*
 * Wraps platform functions for XML, numbers and library paths in small helpers. A path that
 * matches nothing is an ordinary result here: reading yields the default, and writing changes
 * nothing and returns false.
 */
#include "ui/framework/views/GlobalUtilities.h"

#include "platform/ComError.h"
#include "platform/Library.h"
#include "platform/Numbers.h"

#include <cmath>

// The leading :: is needed because the plain name would find the function of this namespace
// instead.
XmlDocument CGlobalUtilities::LoadXml(std::u16string_view xml) { return ::LoadXml(xml).document; }
XmlDocument CGlobalUtilities::LoadXmlFile(std::u16string_view file) { return ::LoadXmlFile(ToUtf8(file)).document; }

Text CGlobalUtilities::GetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view defaultValue)
{
    const XmlNode found = node.SelectOne(path);
    if (!found) return Text(defaultValue);
    if (const auto value = found.Value()) return *value;
    throw ComError(DISP_E_TYPEMISMATCH); // `path` leads to an element, not to an attribute.
}

bool CGlobalUtilities::SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value)
{
    const XmlNode found = node.SelectOne(path);
    if (found) found.SetText(value);
    return static_cast<bool>(found);
}

bool CGlobalUtilities::SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                         std::u16string_view value)
{
    // The null check comes first, so a null node leads to false instead of a search.
    const XmlNode target = node && !path.empty() ? node.SelectOne(path) : node;
    if (target) target.SetAttribute(name, value);
    return static_cast<bool>(target);
}

void CGlobalUtilities::ReplaceChildren(const XmlNode& target, const XmlNode& source)
{
    for (const XmlNode& child : target.Children())
        child.Remove();
    // Clones are appended so that the source keeps its own children.
    for (const XmlNode& child : source.Children())
        target.Append(child.Clone());
}

std::filesystem::path CGlobalUtilities::GetModuleDirectory(const void* address)
{
    // Appending an empty path adds a trailing separator, so /opt/app/lib.so gives /opt/app/.
    return GetLibraryPath(address).parent_path() / "";
}

std::uint32_t CGlobalUtilities::ToULong(std::u16string_view text) { return ParseUnsignedOrZero(text); }

double CGlobalUtilities::RoundToDecimalPlaces(double value, int places)
{
    // Keeps one extra digit and adds 5 to it, so that halves move away from zero. For 1.26 and one
    // place, 126 + 5 = 131, and 131 / 10 is cut to 13, which gives 1.3. Negative values subtract
    // 5, so -1.26 gives -1.3.
    const double tenfold = value * std::pow(10.0, places + 1) + (value >= 0 ? 5 : -5);
    return std::trunc(tenfold / 10) / std::pow(10.0, places);
}

Text CGlobalUtilities::FormatUnsignedLong(std::uint32_t value) { return NumberToText(value); }
