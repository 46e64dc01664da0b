/*
 * Rewrites the DTM's XML documents for FDT 1.2 frame applications by removing or replacing what
 * they do not support. Each public document filter defines its rules as a lambda, which
 * ApplyRules() runs on a parsed copy of the text. If the rules succeed, the new text is stored and
 * passed to the next filter in the chain. If they throw, the text stays as it was and the chain
 * stops there. The helpers of the base class make the individual changes and log them.
 */
#include "framework/frame/XMLTagFilter.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

#include <algorithm>
#include <span>
#include <utility>

namespace {
// These four names are only used in log messages, to tell where something was removed. They are
// not used to find nodes.
constexpr std::u16string_view c_parameterDocument = u"ParameterDocument";
constexpr std::u16string_view c_informationDocument = u"InformationDocument";
constexpr std::u16string_view c_functionsDocument = u"FunctionsDocument";
constexpr std::u16string_view c_deviceType = u"fdt:DtmDeviceType";

// Values that FDT 1.2 frame applications do not support.
constexpr std::u16string_view c_unsupportedApplicationIds[] = {u"fdtIdentify", u"fdtCalibration", u"fdtMainOperation",
                                                               u"fdtNetworkManagement"};
// A classification listed here causes FilterDeviceType() to remove the attribute, not to replace
// it with a similar value.
constexpr std::u16string_view c_unsupportedClassifications[] = {
    u"universal",
    u"analyser",
    u"remoteIO",
    u"analogCombinedIO",
    u"digitalCombinedIO",
    u"recorder",
    u"controller",
    u"angle",
    u"limitSwitch",
    u"converter",
    u"motor",
    u"switchboard",
    u"circuitBreaker",
    u"powerMonitoring",
    u"distributionPanel",
    u"contactor",
    u"protectionStarter",
    u"softStarter",
    u"drive",
    u"axisControl",
    u"motorControlCenter",
    u"controlValve",
    u"electrical",
    u"density",
    u"quality",
    u"speedOrRotaryFrequency",
    u"radiation",
    u"weightMass",
    u"distanceOrPositionPresence",
    u"pushButton",
    u"joystick",
    u"keypad",
    u"pilotLight",
    u"stackLight",
    u"display",
    u"combinedButtonsAndLights",
    u"operatorStation",
    u"generalInput",
    u"generalOutput",
    u"combinedInputOutput",
    u"relay",
    u"timer",
    u"scanner",
    u"programmableController",
};

// Compares whole texts and is case-sensitive, so "Drive" does not match the entry "drive".
bool Contains(std::span<const std::u16string_view> texts, std::u16string_view text)
{
    return std::ranges::find(texts, text) != texts.end();
}

// Looks only at an ApplicationId that is a direct child of `function`. A StandardFunctions group
// is therefore judged by its own id, not by the ids of the functions inside it.
bool HasUnsupportedApplicationId(const XmlNode& function)
{
    return Contains(c_unsupportedApplicationIds,
                    CXMLUtilities::GetAttributeValue(function, u"./appId:ApplicationId", u"applicationId"));
}

// Applies `rules` to the document in `xml`. On failure, returns false and leaves `xml` unchanged.
template <typename Rules>
bool ApplyRules(Text& xml, const IDTMStatus& status, const Rules& rules)
try {
    // The rules change this parsed copy. `xml` is assigned only after all rules and the conversion
    // to text have succeeded, so an exception cannot leave a half-filtered document in it.
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false);
    rules(document);
    xml = document.ToXml();
    return true;
} catch (...) {
    LogException(status.GetTag());
    return false;
}

// Returns a view into `nodes`, so use the result before the vector is destroyed. A temporary
// vector is fine within a single call expression. Three nodes give the last two, and one node
// gives an empty span. The offset is 0 for an empty vector, because subspan(1) would be out of
// range.
std::span<const XmlNode> AllButFirst(const std::vector<XmlNode>& nodes)
{
    return std::span(nodes).subspan(nodes.empty() ? 0 : 1);
}
} // namespace

void CXMLTagFilterBase::RemoveXMLAttribute(const XmlNode& node, std::u16string_view name,
                                           std::u16string_view documentName, LogLevel level) const
{
    CXMLUtilities::RemoveXMLAttribute(node, name);
    GetLogger().Log(level, m_status.GetTag(), u"CXMLTagFilterBase::RemoveXMLAttribute",
                    Text(u"Removed attribute \"").append(name) + u"\" from node \"" + node.Name() + u"\" in " +
                        Text(documentName));
}

void CXMLTagFilterBase::RemoveXMLElement(const XmlNode& node, std::u16string_view documentName, LogLevel level) const
{
    // The log message below reads the name after the removal, so `node` must remain usable once it
    // is detached from the document.
    CXMLUtilities::RemoveXMLElement(node);
    GetLogger().Log(level, m_status.GetTag(), u"CXMLTagFilterBase::RemoveXMLElement",
                    u"Removed element \"" + node.Name() + u"\" from " + Text(documentName));
}

void CXMLTagFilterBase::ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement,
                                          std::u16string_view documentName, LogLevel level) const
{
    CXMLUtilities::ReplaceXMLElement(old, replacement);
    GetLogger().Log(level, m_status.GetTag(), u"CXMLTagFilterBase::ReplaceXMLElement",
                    u"Replaced element \"" + old.Name() + u"\" with \"" + replacement.Name() + u"\" from " +
                        Text(documentName));
}

void CXMLTagFilter_1_2::RemoveElements(std::span<const XmlNode> nodes, std::u16string_view documentName,
                                       LogLevel level) const
{
    for (const XmlNode& node : nodes)
        RemoveXMLElement(node, documentName, level);
}

void CXMLTagFilter_1_2::FilterParameterDocument(Text& xml)
{
    const auto rules = [this](const XmlDocument& document) {
        const auto removeAll = [&](std::u16string_view path) {
            RemoveElements(document.Select(path), c_parameterDocument, LogLevel::Info);
        };
        RemoveXMLAttribute(document.SelectOne(u"//FDT"), u"fdt:modifiedInDevice", c_parameterDocument, LogLevel::Info);
        FilterDeviceType(document.SelectOne(u"//FDT/fdt:DtmDeviceType"));
        removeAll(u"//fdt:ChannelInformation");
        // Counts the matches in the whole document, not per DtmDevice: of three matches, the last
        // two are removed. This happens before the loop below, so that no time is spent on
        // filtering elements that are about to disappear.
        RemoveElements(AllButFirst(document.Select(u"//DtmDevice/BusInformation")), c_parameterDocument,
                       LogLevel::Warning);
        for (const XmlNode& bus : document.Select(u"//BusInformation"))
            FilterBusInformation(bus);
        removeAll(u"//fdt:SemanticInformation");
        removeAll(u"(//fdt:LowerRawValue|//fdt:UpperRawValue)");
        removeAll(u"(//fdt:LowerRange/fdt:StringData|//fdt:LowerRange/fdt:TimeData|"
                  u"//fdt:UpperRange/fdt:StringData|//fdt:UpperRange/fdt:TimeData)");
    };
    // The next filter must only see a document that this filter has completed, so a failure ends
    // the chain.
    if (ApplyRules(xml, m_status, rules)) m_nextFilter.FilterParameterDocument(xml);
}

void CXMLTagFilter_1_2::FilterBusInformation(const XmlNode& bus) const
{
    RemoveXMLAttribute(bus, u"fdt:busCategory", c_parameterDocument, LogLevel::Info);
    if (const XmlNode redundancy = bus.SelectOne(u"fdt:BusRedundancy"))
        RemoveXMLElement(redundancy, c_parameterDocument, LogLevel::Info);
    // The three element names form one list, so only one address remains in total, not one of each
    // kind. If a SlaveAddress is followed by a MasterSlaveBus, only the SlaveAddress is kept.
    RemoveElements(AllButFirst(bus.Select(u"(SlaveAddress|MasterSlaveBus|UserDefinedBus)")), c_parameterDocument,
                   LogLevel::Warning);
}

void CXMLTagFilter_1_2::FilterInformationDocument(Text& xml)
{
    const auto rules = [this](const XmlDocument& document) {
        if (const XmlNode paths = document.SelectOne(u"//DtmSchemaPaths"))
            RemoveXMLElement(paths, c_informationDocument, LogLevel::Info);
        const XmlNode version = document.SelectOne(u"//FDTVersion");
        RemoveXMLAttribute(version, u"release", c_informationDocument, LogLevel::Info);
        RemoveXMLAttribute(version, u"build", c_informationDocument, LogLevel::Info);
        // FilterDeviceType() handles its own exceptions, so a problem with one device type does
        // not prevent the others from being filtered.
        for (const XmlNode& deviceType : document.Select(u"//DtmDeviceTypes/fdt:DtmDeviceType"))
            FilterDeviceType(deviceType);
    };
    if (ApplyRules(xml, m_status, rules)) m_nextFilter.FilterInformationDocument(xml);
}

void CXMLTagFilter_1_2::FilterFunctionsDocument(Text& xml)
{
    const auto rules = [this](const XmlDocument& document) {
        RemoveXMLAttribute(document.SelectOne(u"//FDT"), u"defaultFunctionId", c_functionsDocument, LogLevel::Info);
        for (const XmlNode& group : document.Select(u"(//Functions|//StandardFunctions)"))
            RemoveXMLAttribute(group, u"moduleId", c_functionsDocument, LogLevel::Info);

        // Replaces the groups before the functions. A replaced group is a clone, so the functions
        // must be selected afterwards to find those that are now in the document, rather than
        // those in the detached original.
        for (const XmlNode& group : document.Select(u"//StandardFunctions"))
            if (HasUnsupportedApplicationId(group)) ReplaceWithOrdinaryFunction(group, u"Functions");
        for (const XmlNode& function : document.Select(u"//StandardFunction"))
            if (HasUnsupportedApplicationId(function)) ReplaceWithOrdinaryFunction(function, u"Function");

        // Runs after the replacements, so that it also covers the Function elements created above.
        // Only the unsupported ids are removed here, and the function itself stays.
        for (const XmlNode& id : document.Select(u"//Function/appId:FDTApplicationIds/appId:ApplicationId"))
            if (Contains(c_unsupportedApplicationIds, CXMLUtilities::GetAttributeValue(id, {}, u"applicationId")))
                RemoveXMLElement(id, c_functionsDocument, LogLevel::Warning);
    };
    if (ApplyRules(xml, m_status, rules)) m_nextFilter.FilterFunctionsDocument(xml);
}

// Replaces a <StandardFunction> with a <Function>, or <StandardFunctions> with <Functions>, because FDT 1.2 frame
// applications do not support all standard functions.
void CXMLTagFilter_1_2::ReplaceWithOrdinaryFunction(const XmlNode& function, std::u16string_view elementName) const
{
    // All changes are made to a clone with the new element name, which takes the place of the
    // original at the end.
    XmlNode ordinary = CXMLUtilities::CloneNode(function, elementName);
    // The callers have already found an unsupported id at this path with
    // HasUnsupportedApplicationId(), so the element exists.
    const XmlNode id = ordinary.SelectOne(u"./appId:ApplicationId");
    // Read the id before removing its element below. It becomes the visible label: a
    // StandardFunction with the id "fdtCalibration" turns into a Function with the label
    // "fdtCalibration".
    ordinary.SetAttribute(u"label", CXMLUtilities::GetAttributeValue(id, {}, u"applicationId"));
    RemoveXMLElement(id, c_functionsDocument, LogLevel::Warning);

    constexpr std::pair<std::u16string_view, std::u16string_view> c_renamed[] = {
        {u"printableStandardFunction", u"printable"}, {u"resizableStandardFunction", u"resizable"}};
    for (const auto& [standardName, ordinaryName] : c_renamed) {
        const std::optional<Text> value = ordinary.AttributeValue(standardName);
        // An attribute that is missing from the standard function stays missing from the ordinary
        // one, so no default value is invented.
        if (!value) continue;
        ordinary.SetAttribute(ordinaryName, *value);
        RemoveXMLAttribute(ordinary, standardName, c_functionsDocument, LogLevel::Warning);
    }
    ReplaceXMLElement(function, ordinary, c_functionsDocument, LogLevel::Warning);
}

// If a step throws, the changes made so far are kept and the remaining steps are skipped for this
// device type only. Because the exception ends here, ApplyRules() still stores the document.
void CXMLTagFilter_1_2::FilterDeviceType(const XmlNode& deviceType) const
try {
    // The parameter document may have no device type, in which case SelectOne() returns a null
    // node.
    if (!deviceType) return;
    const auto removeAttribute = [&](const XmlNode& node, std::u16string_view name) {
        RemoveXMLAttribute(node, name, c_deviceType, LogLevel::Info);
    };
    const auto removeAll = [&](std::u16string_view path) {
        RemoveElements(deviceType.Select(path), c_deviceType, LogLevel::Info);
    };
    const auto removeFirst = [&](std::u16string_view path) {
        if (const XmlNode node = deviceType.SelectOne(path)) RemoveXMLElement(node, c_deviceType, LogLevel::Info);
    };

    removeAttribute(deviceType, u"deviceTypeInformationPath");
    if (Contains(c_unsupportedClassifications, CXMLUtilities::GetNodeValue(deviceType, u"@classificationId")))
        removeAttribute(deviceType, u"classificationId");
    removeAttribute(deviceType, u"dtmDevTypeID");
    removeAttribute(deviceType, u"dtmDevTypeIDVersion");
    removeAll(u".//fdt:BusCategories/fdt:BusCategory/fdt:PhysicalLayer");
    RemoveAllButOneIcon(deviceType);
    removeFirst(u".//fdt:DtmDocuments");
    removeAll(u".//fdt:DeviceBitmap");
    removeFirst(u".//fdt:ClassificationIds");
    removeFirst(u".//fdt:DataSetFormats");
    // If a DeviceTypeVariants element encloses the variants, it comes first in document order, so
    // removing this single match also removes the variants inside it.
    removeFirst(u"(.//fdt:DeviceTypeVariants|.//fdt:DeviceTypeVariant)");
} catch (...) {
    LogException(m_status.GetTag()); // Log the error and carry on, so that the rest of the document is still filtered.
}

// FDT 1.2 allows only one icon per device type. Prefers an icon that is valid for every device state.
void CXMLTagFilter_1_2::RemoveAllButOneIcon(const XmlNode& deviceType) const
{
    const std::vector<XmlNode> icons = deviceType.Select(u".//fdt:DeviceIcon");
    if (icons.empty()) return;

    // Every match is also in `icons`, so the loop below removes all icons except this one.
    XmlNode kept = deviceType.SelectOne(u".//fdt:DeviceIcon[not(@deviceGraphicState)]");
    if (!kept) {
        // Every icon is tied to a state, so the first one is used for all states. Its state
        // attribute has to go, because it would otherwise remain limited to that state.
        kept = icons.front();
        RemoveXMLAttribute(kept, u"deviceGraphicState", c_deviceType, LogLevel::Info);
    }
    for (const XmlNode& icon : icons)
        if (icon != kept) RemoveXMLElement(icon, c_deviceType, LogLevel::Info);
}
