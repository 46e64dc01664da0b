#include "framework/frame/FunctionManager.h"

#include "common/Conversions.h"
#include "framework/IDTMBaseCallback.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/ClassRegistry.h"

namespace {

constexpr std::u16string_view c_functionsSchema = u"x-schema:DTMFunctionsSchema.xml";

Text IdToText(std::int32_t id) { return CConversions::long_to_string(id); }

FdtOperationPhase ReadOperationPhase(std::u16string_view xml)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false, GetFdtNamespaces());
    CXMLLoader::CheckNamespace(document, u"x-schema:FDTOperationPhaseSchema.xml");
    return TextToOperationPhase(CXMLUtilities::GetNodeValue(document, u"//@operationPhase"));
} catch (...) {
    RethrowException(u"CFunctionManagerImpl::GetOperationPhase");
}

Text BuildFunctionCall(std::int32_t id, FdtOperationPhase phase, FdtApplicationId applicationId)
{
    Text application;
    if (applicationId != FdtApplicationId{})
        application = u"<appId:ApplicationId applicationId=\"" + ApplicationIdToText(applicationId) + u"\"/>";
    return u"<FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" xmlns:func=\"x-schema:DTMFunctionsSchema.xml\" "
           u"xmlns:appId=\"x-schema:FDTApplicationIdSchema.xml\" xmlns:ops=\"x-schema:FDTOperationPhaseSchema.xml\">"
           u"<FDTFunctionCall func:functionId=\"" +
           IdToText(id) + u"\" ops:operationPhase=\"" + OperationPhaseToText(phase) + u"\">" + application +
           u"</FDTFunctionCall></FDT>";
}

} // namespace

std::int32_t ReadFunctionId(std::u16string_view functionCall)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(functionCall, true, GetFdtNamespaces());
    CXMLLoader::CheckNamespace(document, u"x-schema:DTMFunctionCallSchema.xml");
    const XmlNode id = document.SelectOne(u"//@func:functionId");
    return id ? CConversions::to_long(id.InnerText()) : 0;
} catch (...) {
    RethrowException(u"CFunctionManagerImpl::GetFunctionId");
}

void CFunctionManager::Initialize(IDTMStatus& status, IDTMNotification& notification, CUIManager& userInterfaces,
                                  IDTMBaseCallback& callback)
{
    m_status = &status;
    m_frameNotifier = &notification;
    m_userInterfaces = &userInterfaces;
    m_callback = &callback;
    SetDocument(GetXMLLoader().LoadFromString(
        u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
        u"xmlns:appId='x-schema:FDTApplicationIdSchema.xml'><Functions label='---' fdt:name='' help=''/></FDT>",
        false));
}

void CFunctionManager::SetDocument(const XmlDocument& document)
{
    const std::scoped_lock lock(m_mutex);
    m_functionsDocument = document;
}

XmlDocument CFunctionManager::GetDocument() const
{
    const std::scoped_lock lock(m_mutex);
    return m_functionsDocument;
}

void CFunctionManager::LoadTemplate(std::u16string_view functionsDocument)
try {
    const XmlDocument document = GetXMLLoader().LoadFromString(functionsDocument, false, GetFdtNamespaces());
    TranslateAttributeValues(document);
    SetDocument(document);
} catch (...) {
    RethrowException(u"CFunctionManagerImpl::LoadTemplate");
}

void CFunctionManager::LoadTemplateFromFile(const std::filesystem::path& file)
try {
    const XmlDocument document = GetXMLLoader().LoadFromFile(file, false, GetFdtNamespaces());
    TranslateAttributeValues(document);
    SetDocument(document);
} catch (...) {
    RethrowException(u"CFunctionManagerImpl::LoadTemplateFromFile");
}

void CFunctionManager::AppendFunctionElement(const FunctionElementFormat& format, std::int32_t id, bool isPrintable,
                                             FdtApplicationId applicationId)
{
    const XmlNode node = XmlNode::CreateElement(format.elementName, c_functionsSchema);
    node.SetAttribute(u"fdt:name", IdToText(id));
    node.SetAttribute(u"help", u"");
    node.SetAttribute(format.printableAttributeName, CConversions::bool_to_string(isPrintable));
    if (format.hasLabel) {
        node.SetAttribute(u"label", u"");
        node.SetAttribute(u"hasGUI", CConversions::bool_to_string(format.hasUserInterface));
        if (format.hasUserInterface) node.SetAttribute(u"resizable", u"1");
    }
    node.SetAttribute(u"functionId", IdToText(id));

    const XmlNode status = node.Append(XmlNode::CreateElement(u"Status", c_functionsSchema));
    for (const std::u16string_view flag : {u"toggle", u"checked", u"hidden", u"enabled", u"separator"})
        status.SetAttribute(flag, u"0");
    if (applicationId != FdtApplicationId{})
        node.Append(XmlNode::CreateElement(u"appId:ApplicationId"))
            .SetAttribute(u"applicationId", ApplicationIdToText(applicationId));

    const std::scoped_lock lock(m_mutex);
    m_functionsDocument.SelectOne(u"//Functions").Append(node);
}

IFunction& CFunctionManager::ConfigureAndRegister(std::unique_ptr<CFunctionBase> function, std::u16string_view labelKey,
                                                  FunctionOnlineMode mode)
{
    CFunctionBase& registered = *function;
    registered.SetOnlineMode(mode);
    if (!labelKey.empty()) registered.SetLabel(labelKey);
    RegisterFunction(std::move(function));
    return registered;
}

IFunction& CFunctionManager::AddFunction(std::int32_t id, std::u16string_view labelKey, FunctionOnlineMode mode,
                                         bool isPrintable)
{
    IFunction& function = ConfigureAndRegister(std::make_unique<CFunctionBase>(id), labelKey, mode);
    AppendFunctionElement({u"Function", u"printable", true, false}, id, isPrintable, {});
    return function;
}

IFunction& CFunctionManager::AddActiveXFunction(std::int32_t id, std::u16string_view labelKey,
                                                std::u16string_view progId, FunctionOnlineMode mode, bool isPrintable)
{
    IFunction& function =
        ConfigureAndRegister(std::make_unique<CFunctionActiveX>(id, progId, *m_userInterfaces), labelKey, mode);
    AppendFunctionElement({u"Function", u"printable", true, true}, id, isPrintable, {});
    return function;
}

IFunction& CFunctionManager::AddStandardFunction(std::int32_t id, FdtApplicationId applicationId,
                                                 std::u16string_view progId, FunctionOnlineMode mode, bool isPrintable)
{
    IFunction& function =
        ConfigureAndRegister(std::make_unique<CFunctionActiveX>(id, progId, *m_userInterfaces), {}, mode);
    AppendFunctionElement({u"StandardFunction", u"printableStandardFunction", false, true}, id, isPrintable,
                          applicationId);
    return function;
}

void CFunctionManager::RegisterFunction(std::unique_ptr<IFunction> function)
{
    if (auto* base = dynamic_cast<CFunctionBase*>(function.get())) base->SetStatusSource(*m_status);
    const std::int32_t id = function->GetId();
    const std::scoped_lock lock(m_mutex);
    if (!m_functions.try_emplace(id, std::move(function)).second)
        throw CBaseException(u"CFunctionManagerImpl::RegisterFunction", BaseErrorCode::InvalidKey);
}

IFunction* CFunctionManager::FindFunction(std::int32_t id) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_functions.find(id);
    return found == m_functions.end() ? nullptr : found->second.get();
}

void CFunctionManager::UpdateStatus(FdtOperationPhase phase)
{
    const std::scoped_lock lock(m_mutex);
    for (const auto& [id, function] : m_functions) {
        for (const XmlNode& element : m_functionsDocument.Select(u"//*[@functionId={}]", {IdToText(id)})) {
            const auto set = [&](std::u16string_view path, bool value) {
                CXMLUtilities::SetNodeValue(element, path, CConversions::bool_to_string(value));
            };
            set(u"Status/@enabled", function->IsEnabled(phase));
            set(u"Status/@visible", function->IsVisible(phase));
            set(u"Status/@checked", function->IsChecked(phase));
            if (const std::optional<Text> label = function->GetLabel())
                CXMLUtilities::SetNodeValue(element, u"./@label", *label);
        }
    }
}

Text CFunctionManager::GetXML(std::u16string_view operationPhase)
try {
    if (!GetDocument()) throw CBaseException(u"CFunctionManagerImpl::GetXML", BaseErrorCode::NotInitialized);
    const FdtOperationPhase phase = ReadOperationPhase(operationPhase);
    UpdateStatus(phase);

    // Give Callback_UpdateFunctionsDocument() a copy of m_functionsDocument to change, because other threads may be
    // reading the original.
    Text xml;
    {
        const std::scoped_lock lock(m_mutex);
        xml = m_functionsDocument.ToXml();
    }
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false, GetFdtNamespaces());
    m_callback->Callback_UpdateFunctionsDocument(document, phase);
    xml = document.ToXml();
    SetDocument(document);
    return xml;
} catch (...) {
    RethrowException(u"CFunctionManagerImpl::GetXML");
}

void CFunctionManager::CheckFunctionAvailable(std::int32_t id, bool forPrint) const
{
    bool isAvailable = false;
    try {
        const std::scoped_lock lock(m_mutex);
        const XmlNode element = m_functionsDocument.SelectOne(u"//*[@functionId={}]", {IdToText(id)});
        const auto isSet = [&](std::u16string_view path) { return CXMLUtilities::GetNodeValue(element, path) == u"1"; };
        if (element && forPrint)
            isAvailable = isSet(u"./@printable") || isSet(u"./@printableStandardFunction");
        else if (element)
            isAvailable = isSet(u"./Status/@enabled"); // Updated by GetXML().
    } catch (...) {
        LogException({});
    }
    if (!isAvailable)
        throw CBaseException(u"CFunctionManagerImpl::CheckFunctionAvailable", BaseErrorCode::FunctionNotFound,
                             IdToText(id));
}

Text CFunctionManager::CreateFunctionCall(std::int32_t id, bool checkEnabled, FdtOperationPhase phase,
                                          FdtApplicationId applicationId) const
{
    if (checkEnabled) CheckFunctionAvailable(id, false);
    return BuildFunctionCall(id, phase, applicationId);
}

Text CFunctionManager::CreatePrintFunctionCall(std::int32_t id, bool checkPrintable, FdtOperationPhase phase,
                                               FdtApplicationId applicationId) const
{
    if (checkPrintable) CheckFunctionAvailable(id, true);
    return BuildFunctionCall(id, phase, applicationId);
}

void CFunctionManager::ExecuteFunction(std::u16string_view invokeId, std::u16string_view functionCall)
{
    constexpr auto here = u"CFunctionManagerImpl::ExecuteFunction";
    const std::int32_t id = ReadFunctionId(functionCall);
    CheckFunctionAvailable(id, false);
    IFunction* function = FindFunction(id);
    if (dynamic_cast<IFunctionActiveXInfo*>(function))
        throw CBaseException(here, BaseErrorCode::FunctionNotFound, IdToText(id) + u" (is user interface!)");
    if (auto* command = dynamic_cast<IFunctionCommand*>(function)) return command->Execute(invokeId, m_frameNotifier);

    bool hasSucceeded = false;
    bool isHandled = false;
    CBaseException error;
    try {
        hasSucceeded = m_callback->Callback_ExecuteFunction(id, invokeId, {}, isHandled);
    } catch (...) {
        error = GetCaughtException(here);
    }
    // The frame application waits for this notification, even if the function has failed.
    if (!isHandled) m_frameNotifier->SignalFunctionFinished(invokeId, hasSucceeded);
    if (error.HasError()) error.Rethrow(here);
}

Text CFunctionManager::FindActiveXProgId(std::u16string_view functionCall) const
{
    const auto* info = dynamic_cast<const IFunctionActiveXInfo*>(FindFunction(ReadFunctionId(functionCall)));
    if (!info)
        throw CBaseException(u"CFunctionManagerImpl::FindActiveXProgId", BaseErrorCode::FunctionNotFound, functionCall);
    return info->GetProgId();
}

Text CFunctionManager::FindActiveXClassId(std::u16string_view functionCall) const
{
    const Text progId = FindActiveXProgId(functionCall);
    const std::optional<GUID> classId = ClassRegistry::FindByProgId(progId);
    if (!classId)
        throw CBaseException(u"CFunctionManagerImpl::FindActiveXClassId", BaseErrorCode::InvalidProgId, progId);
    return GuidToText(*classId).substr(1, 36);
}
