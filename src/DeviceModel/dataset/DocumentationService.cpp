/*
 * Supplies the XML for printing a function, either from a registered text or by building it from a
 * generated document. A generated document without a store prints its sections with offline
 * values. One with a store follows the layout from the UI service, entry by entry, and may first
 * read outdated online values from the device again. Both ways end in InsertVariables() and share
 * the CDocumentation object, whose nested variable lists are opened and closed in pairs. Errors
 * while building are logged and signalled, and the caller gets an empty text.
 */
#include "DeviceModel/dataset/DocumentationService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/commands/CommunicationOptimizer.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/dataset/DocumentVariable.h"
#include "DeviceModel/descriptions/IUIService.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/ParameterBase.h"
#include "common/Conversions.h"
#include "framework/DTMBase.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/data/DeviceType.h"
#include "framework/data/Documentation.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UserInfo.h"

// Before a document is printed, values older than this are read from the device again.
static constexpr std::int64_t c_maximumAgeInSeconds = 10;

// An exception from the availability check skips the print signal and ends in the log, so the
// caller does not learn of the failure.
void CDocumentationService::RequestPrint(std::int32_t function)
try {
    m_dtm.GetFunctionManager().CheckFunctionAvailable(function, true);
    m_dtm.GetNotification().SignalPrint(function, true);
} catch (...) {
    const CBaseException error = GetCaughtException(u"CDocumentationService::RequestPrint");
    m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Error requesting printing.", error.GetDetailText());
}

// An empty result can therefore mean an unreadable function call, a function without a document or
// a failed build.
Text CDocumentationService::GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed)
try {
    return GetDocumentation(ReadFunctionId(functionCall), uploadAllowed);
} catch (...) {
    return {}; // `functionCall` is not a valid function call.
}

Text CDocumentationService::GetDocumentation(std::int32_t function, bool uploadAllowed)
{
    // A registered text takes precedence over a generated document for the same function.
    if (const auto document = m_registeredDocuments.find(function); document != m_registeredDocuments.end()) {
        try {
            // The parsed result is dropped because the call serves only to validate. A text that
            // fails is logged but still returned unchanged.
            GetXMLLoader().LoadFromString(document->second, true);
        } catch (...) {
            m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Failed to validate user documentation XML",
                                                  {});
        }
        return document->second;
    }
    const CDMDocumentation* const documentation = FindDocumentation(function);
    if (!documentation) return {};
    try {
        return BuildDocumentation(function, *documentation, uploadAllowed);
    } catch (...) {
        LogException({});
        m_dtm.GetNotification().SignalError(GetLanguageText(u"DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR"));
        return {};
    }
}

bool CDocumentationService::RegisterFunctionDocumentation(std::int32_t function, const Text& document)
{
    // An existing entry is kept and the result is false. To replace a text, unregister the old one
    // first.
    return m_registeredDocuments.try_emplace(function, document).second;
}

bool CDocumentationService::UnregisterFunctionDocumentation(std::int32_t function)
{
    return m_registeredDocuments.erase(function) > 0;
}

bool CDocumentationService::CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName)
{
    // The missing store id is what later selects printing by sections. Both Create functions fill
    // the same map, so a function can have one generated document of either sort, and a second
    // attempt returns false.
    return m_generatedDocuments.try_emplace(function, title, rootName, std::nullopt).second;
}

bool CDocumentationService::CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                                     const Text& rootName)
{
    return m_generatedDocuments.try_emplace(function, title, rootName, store).second;
}

CDMDocumentation* CDocumentationService::FindDocumentation(std::int32_t function)
{
    // Elements of a std::map do not move when others are inserted, so the pointer stays valid
    // while further documents are created.
    const auto found = m_generatedDocuments.find(function);
    return found == m_generatedDocuments.end() ? nullptr : &found->second;
}

CDocumentSection* CDocumentationService::FindSection(std::int32_t function, std::uint32_t section)
{
    CDMDocumentation* const found = FindDocumentation(function);
    return found ? found->FindSection(section) : nullptr;
}

void CDocumentationService::SetRootSectionName(const Text& name, std::int32_t function)
{
    // Section 0 is the root that the CDMDocumentation constructor creates. If the function has no
    // document, nothing happens.
    if (CDocumentSection* const root = FindSection(function, 0)) root->name = name;
}

bool CDocumentationService::AddSection(std::uint32_t section, const Text& name, std::int32_t function)
{
    CDMDocumentation* const found = FindDocumentation(function);
    // False means either that the function has no generated document or that the section id is
    // already taken.
    return found && found->AddSection(section, name);
}

bool CDocumentationService::RemoveSection(std::uint32_t section, std::int32_t function)
{
    CDMDocumentation* const found = FindDocumentation(function);
    return found && found->RemoveSection(section);
}

bool CDocumentationService::AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section)
{
    if (CDocumentSection* const found = FindSection(function, section)) found->parameters.push_back(parameter);
    return FindDocumentation(function) != nullptr;
}

bool CDocumentationService::RemoveSectionParameter(std::uint32_t parameter, std::int32_t function,
                                                   std::uint32_t section)
{
    CDocumentSection* const found = FindSection(function, section);
    // Removes every occurrence if the parameter was added more than once. The result tells whether
    // the section exists, not whether the parameter was in it.
    if (found) std::erase(found->parameters, parameter);
    return found != nullptr;
}

static Text ChooseTitle(const Text& title, const CDeviceType& type)
{
    // Without a title, a device type named "Pump" with version "2.1" gives "Pump 2.1".
    if (title.empty()) return type.GetVerInfo_Name() + u" " + type.GetVerInfo_Version();
    // The title is first tried as a language key. If no text is found for it, the title itself is
    // printed.
    return GetLanguageSupport().FindText(title).value_or(title);
}

Text CDocumentationService::BuildDocumentation(std::int32_t function, const CDMDocumentation& documentation,
                                               bool uploadAllowed)
{
    const CDeviceType& type = m_dtm.GetDeviceType();
    const std::optional<std::uint32_t> store = documentation.GetStoreId();
    const std::vector<CDocumentSection>& sections = documentation.GetSections();
    // A single section gets no list of its own: its values go directly into the root list, which therefore takes the
    // section's name.
    const Text listName = !store && sections.size() == 1 ? sections.front().name : Text();

    CDocumentation document;
    document.Initialize(ChooseTitle(documentation.GetTitle(), type), type.GetVerInfo_Name(), type.GetVerInfo_Vendor(),
                        type.GetVerInfo_Version(), type.GetVerInfo_Date(), listName);
    if (store)
        BuildFromLayout(document, function, *store, uploadAllowed);
    else
        BuildFromSections(document, sections);
    return document.GetXML();
}

void CDocumentationService::BuildFromSections(CDocumentation& document,
                                              const std::vector<CDocumentSection>& sections) const
{
    // This condition must match the one for the list name in BuildDocumentation(). Otherwise the
    // section's name would be printed twice or not at all.
    if (sections.size() == 1) return InsertVariables(document, c_offlineStoreId, sections.front().parameters);
    for (const CDocumentSection& section : sections) {
        // Only the root section gets the substitute name; another section with an empty name keeps
        // it.
        const bool isNameless = section.id == 0 && section.name.empty();
        document.PushVariableList(isNameless ? u"General" : section.name);
        InsertVariables(document, c_offlineStoreId, section.parameters);
        document.PopVariableList();
    }
}

void CDocumentationService::InsertVariables(CDocumentation& document, std::uint32_t store,
                                            const std::vector<std::uint32_t>& parameters) const
{
    for (const std::uint32_t parameter : parameters)
        InsertDocumentVariable(document, m_parameters.GetVirtualMemory(store), parameter,
                               m_services.GetDeviceModelLogger());
}

// The state of BuildFromLayout().
struct CDocumentationService::LayoutPrintState
{
    XmlDocument navigation; // Lists all views to print.
    Text progId;
    std::uint32_t store;
    // Starts as the result of several conditions and is cleared after a failed read, so later
    // views print without further attempts.
    bool uploadAllowed;
    std::set<std::uint32_t> requested{}; // Parameters that have already been requested from the device.
    bool hasReportedOutdatedValues = false;
};

void CDocumentationService::BuildFromLayout(CDocumentation& document, std::int32_t function, std::uint32_t store,
                                            bool uploadAllowed)
{
    // Documents made of sections never get here and need no UI service. GetDocumentation() catches
    // this exception, signals an error and returns an empty text.
    if (!m_uiService) throw CBaseException(u"CDocumentationService::BuildFromLayout", BaseErrorCode::NotInitialized);
    const CFunctionManager& functions = m_dtm.GetFunctionManager();
    // The layout is found through a chain: the function id gives a function call, the call gives
    // the ProgID, and the ProgID together with the user and the store gives the navigation XML.
    const Text call = functions.CreateFunctionCall(function, false, FdtOperationPhase::NotSupported, {});
    const Text progId = functions.FindActiveXProgId(call);
    const Text navigation = m_uiService->GetLayoutDescription(m_dtm.GetUserInfo(), progId, store);
    // Reading from the device needs all three: the caller's permission, the online store and a
    // state in which the DTM can communicate.
    LayoutPrintState layout{.navigation = GetXMLLoader().LoadFromString(navigation, false),
                            .progId = progId,
                            .store = store,
                            .uploadAllowed = uploadAllowed && store == c_onlineStoreId &&
                                             IsCommunicationState(m_dtm.GetStatus().GetState())};
    // Selects just the entries directly below the navigation area. AddNavigationEntry() descends
    // to the nested ones itself.
    for (const XmlNode& entry : layout.navigation.Select(u"//NavigationArea/Entry"))
        AddNavigationEntry(document, layout, entry);
}

// Returns the ids of all parameters in a view, from the `tag` attributes of the controls.
static std::vector<std::uint32_t> ReadTagIds(const XmlNode& view)
{
    std::vector<std::uint32_t> ids;
    // The leading dot keeps the search inside this view; without it, XPath would start at the root
    // and collect the tags of other views too.
    for (const XmlNode& tag : view.Select(u".//@tag")) {
        try {
            ids.push_back(CConversions::to_uint(tag.InnerText()));
        } catch (const std::exception&) { // The tag is not a parameter id, so this control is a button. Skip it.
        }
    }
    return ids;
}

void CDocumentationService::AddNavigationEntry(CDocumentation& document, LayoutPrintState& layout, const XmlNode& entry)
{
    // The list stays open until the child entries are done, so the printed lists nest in the same
    // way as the navigation entries.
    document.PushVariableList(CXMLUtilities::GetAttributeValue(entry, {}, u"label"));
    // An entry without an assigned view is treated as view 0. If no such view is found, it still
    // prints its heading and its children.
    const Text id = entry.AttributeValue(u"assignedApplicationViewId").value_or(u"0");
    const XmlDocument description =
        GetXMLLoader().LoadFromString(m_uiService->GetViewLayoutDescription(m_dtm.GetUserInfo(), layout.progId,
                                                                            layout.store, CConversions::to_uint(id)),
                                      false);
    constexpr std::u16string_view c_view = u"//ApplicationArea/GenericView[@viewId={}]";
    XmlNode view = description.SelectOne(c_view, {id});
    // The view may be described in the navigation document instead of its own description, so that
    // is the second place to look.
    if (!view) view = layout.navigation.SelectOne(c_view, {id});
    if (view) {
        const std::vector<std::uint32_t> parameters = ReadTagIds(view);
        // Must come before InsertVariables(), which prints whatever the store holds at that
        // moment.
        if (layout.store == c_onlineStoreId) UploadParametersForOnlinePrinting(parameters, layout);
        InsertVariables(document, layout.store, parameters);
    }
    // Takes direct children only, since the recursion handles deeper levels. Selecting all
    // descendants here would print them repeatedly.
    for (const XmlNode& child : entry.Select(u"./Entry"))
        AddNavigationEntry(document, layout, child);
    document.PopVariableList();
}

// Reads outdated values again before printing. Sends each read command only once per document, even if the device
// rejects the command.
void CDocumentationService::UploadParametersForOnlinePrinting(const std::vector<std::uint32_t>& parameters,
                                                              LayoutPrintState& layout)
try {
    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(layout.store);
    for (const std::uint32_t id : parameters) {
        if (!memory.HasParameter(id) || memory.GetParameter(id)->WasReceivedWithin(c_maximumAgeInSeconds)) continue;
        std::set<std::uint32_t> together = m_communication.GetCommunicationOptimizer().GetParametersOfReadCommand(id);
        // An empty set means there is no read command to send. Suppose one command reads 5, 6 and
        // 7, and all are outdated: parameter 5 triggers the read and puts all three into
        // `requested`. Parameters 6 and 7 are then skipped, even if their values are still old.
        if (together.empty() || layout.requested.contains(id)) continue;
        // Gives up on the whole view at the first outdated value that may not be read. The old
        // values are still printed, and the user is told.
        if (!layout.uploadAllowed) return ReportOutdatedValuesOnce(layout);
        layout.requested.merge(together);
        m_communication.ReadParameter(id);
    }
} catch (...) {
    LogException({});
    // The device may not be responding. Stop reading values, because each further attempt could end in a timeout.
    layout.uploadAllowed = false;
    ReportOutdatedValuesOnce(layout);
}

void CDocumentationService::ReportOutdatedValuesOnce(LayoutPrintState& layout)
{
    // The exchange sets the flag and returns its former value, so only the first call signals. The
    // flag belongs to one BuildFromLayout() run, so the next document can report again.
    if (!std::exchange(layout.hasReportedOutdatedValues, true))
        m_dtm.GetNotification().SignalError(GetLanguageText(u"ERROR_UPLOAD_PRINT"));
}
