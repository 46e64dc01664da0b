#include "framework/DTMBase.h"
#include "framework/DTMBaseImpl.h"

#include "framework/base/Logger.h"
#include "framework/base/Paths.h"
#include "framework/base/XMLLoader.h"
#include "framework/data/DTMInformationDocument.h"
#include "platform/Files.h"

// Implements IPersistStreamInit, IDtmInformation, IDtmInformation2, IDtmParameter, IDtmChannel, IDtmActiveXInformation
// and IDtm::GetFunctions().

namespace {

// If the frame application's schema rejects `xml`, removes the parts that older frames do not support.
void AdaptToFrameVersion(Text& xml, const DTMStatus& status, void (CXMLTagFilterBase::*filter)(Text&),
                         const SourceLocation& here)
{
    try {
        GetXMLLoader().Validate({}, xml, true);
    } catch (const CBaseException&) {
        (status.GetFdtVersionExtender().GetXMLTagFilter().*filter)(xml);
        GetXMLLoader().Validate(here.ToText(), xml, true);
    }
}

class DataSetLock
{
public:
    explicit DataSetLock(CPersistenceManager& persistence)
        : m_persistence(persistence),
          m_isLocked(persistence.LockDataSet())
    {
    }
    DataSetLock(const DataSetLock&) = delete;
    DataSetLock& operator=(const DataSetLock&) = delete;
    ~DataSetLock()
    {
        if (m_isLocked) m_persistence.UnlockDataSet();
    }
    explicit operator bool() const { return m_isLocked; }

private:
    CPersistenceManager& m_persistence;
    const bool m_isLocked;
};

} // namespace

HRESULT CDTMBase::_Load(IStream* stream)
{
    Trace(u"CDTMBase::_Load");
    const bool isLoaded = TryRun(DTMCondition::PersistLoad, [&] {
        GetPersistenceManager().Load(stream);
        GetStatus().SetState(DTMState::ExistingCreated);
    });
    return isLoaded ? S_OK : E_FAIL;
}

HRESULT CDTMBase::_Save(IStream* stream, std::int32_t clearDirty)
{
    Trace(u"CDTMBase::_Save");
    const bool isSaved =
        TryRun(DTMCondition::PersistSave, [&] { GetPersistenceManager().Save(stream, clearDirty != 0); });
    return isSaved ? S_OK : E_FAIL;
}

HRESULT CDTMBase::_InitNew()
{
    Trace(u"CDTMBase::_InitNew (IPersistInit)");
    return TryRun(DTMCondition::PersistInitNew, [&] { GetStatus().SetState(DTMState::NewCreated); }) ? S_OK : E_FAIL;
}

HRESULT CDTMBase::_GetClassID(GUID* id)
{
    Trace(u"CDTMBase::_GetClassID");
    if (!id) return E_POINTER;
    return TryRun(c_anyState, [&] { *id = Callback_GetClassID(); }) ? S_OK : E_FAIL;
}

HRESULT CDTMBase::_GetSizeMax(std::uint64_t* size)
{
    Trace(u"CDTMBase::_GetSizeMax");
    if (!size) return E_POINTER;
    *size = 0;
    return TryRun(c_anyState, [&] { *size = GetPersistenceManager().CalculatePersistSize(); }) ? S_OK : E_FAIL;
}

HRESULT CDTMBase::_IsDirty()
{
    Trace(u"CDTMBase::_IsDirty");
    bool isModified = false;
    TryRun(c_anyState, [&] { isModified = GetPersistenceManager().IsModified(); });
    return isModified ? S_OK : S_FALSE;
}

Text CDTMBase::GetInformationDocument()
{
    Text& cache = m_impl->cachedInformationDocument;
    if (cache.empty()) cache = Callback_GetInformationDocument();
    if (cache.empty()) {
        const auto document = CreateDTMInformationDocument();
        document->SetDTMStatus(&m_impl->status);
        Callback_FillInformationDocument(*document);
        cache = document->GetXML();
    }
    return cache;
}

HRESULT CDTMBase::_GetInformation(BSTR* information)
{
    constexpr auto here = u"CDTMBase::_GetInformation";
    const HRESULT result = HandleCall(here, DTMCondition::DtmInformation, information, [&](Text& output) {
        output = GetInformationDocument();
        AdaptToFrameVersion(output, m_impl->status, &CXMLTagFilterBase::FilterInformationDocument, here);
    });
    if (information) Trace(here, u"Returned information XML", View(*information));
    return result;
}

// Shows the error to the user, but does not log it.
void CDTMBase::SignalError(const CBaseException& error) { GetNotification().SignalError(error.GetErrorText()); }

HRESULT CDTMBase::_GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* information)
{
    constexpr auto here = u"CDTMBase::_GetDeviceIdentificationInformation";
    return HandleCall(here, DTMCondition::DtmInformation2, information, [&](Text& output) {
        const CDeviceType type(View(deviceType), &m_impl->status);
        if (!type.HasProtocol(View(protocolId))) return SignalError({here, BaseErrorCode::ProtocolNotSupported});
        if (!Callback_IsDeviceTypeSupported(type)) return SignalError({here, BaseErrorCode::DeviceTypeNotSupported});
        output = Callback_GetDeviceIdentificationInformation(type, View(protocolId));

        // Return the document to the frame application even if it is invalid, but show the user an error.
        const Text schema = CombinePath(m_impl->frame.GetSchemaPath(), View(protocolId));
        if (!Files::Exists(Files::Resolve(schema, {})))
            return SignalError({here, BaseErrorCode::ProtocolSchemaNotFound});
        if (GetXMLLoader().IsValid(here, output, true)) return;
        const CBaseException error(here, BaseErrorCode::InvalidXml);
        GetLogger().Log(LogLevel::Warning, m_impl->status.GetTag(), here, error.GetErrorText());
        SignalError(error);
    });
}

HRESULT CDTMBase::_GetParameters(BSTR, BSTR* parameters)
{
    constexpr auto here = u"CDTMBase::_GetParameters";
    const HRESULT result = HandleCall(here, DTMCondition::DtmParameter, parameters, [&](Text& output) {
        output = m_impl->parameters.GetParameters();
        AdaptToFrameVersion(output, m_impl->status, &CXMLTagFilterBase::FilterParameterDocument, here);
    });
    if (parameters) Trace(here, u"Returned parameter document", View(*parameters));
    return result;
}

void CDTMBase::ThrowIfAnyVariableIsUnknown(const XmlDocument& parameters)
{
    const XmlDocument known = m_impl->parameters.GetDocument();
    for (const XmlNode& variable :
         parameters.Select(u"/FDT/DtmDevice/ExportedVariables/fdt:DtmVariables//fdt:DtmVariable")) {
        const Text name = variable.AttributeValue(u"name").value_or(u"");
        if (known.SelectOne(u"//fdt:DtmVariable[@name={}]", {name})) continue;
        GetNotification().SignalError(u"Error: Unknown exported variable detected in parameters document. Reject!");
        throw CBaseException(u"CDTMBase::_SetParameters", BaseErrorCode::UnknownParameter,
                             u"Unknown exported parameter detected in Parameter Document.");
    }
}

HRESULT CDTMBase::_SetParameters(BSTR, BSTR parameters, VARIANT_BOOL* result)
{
    constexpr auto here = u"CDTMBase::_SetParameters";
    const auto setParameters = [&] {
        if (GetUserInfo().GetUserLevel() == FdtUserLevel::Observer) {
            GetLogger().Log(LogLevel::Warning, m_impl->status.GetTag(), here,
                            u"SetParameters not accepted. (User level = observer)");
            return false;
        }
        GetStatus().VerifyCondition(DTMCondition::DtmParameter);
        CDTMParameterDocument document;
        document.Initialize(nullptr, View(parameters));
        const DataSetLock lock(GetPersistenceManager());
        if (!lock) return false;

        const XmlDocument xml = GetXMLLoader().LoadFromString(View(parameters), true, GetFdtNamespaces());
        CXMLLoader::CheckNamespace(xml, u"x-schema:DTMParameterSchema.xml");
        if (document.HasExportedVariables()) ThrowIfAnyVariableIsUnknown(xml);
        if (ApplyParameters(document)) {
            GetStatus().SetDataSetState(FdtDataSetState::ValidModified);
            GetPersistenceManager().SaveRequest();
        }
        return true;
    };
    return HandleCallWithBoolResult(here, c_anyState, result, setParameters, View(parameters));
}

bool CDTMBase::ApplyParameters(CDTMParameterDocument& parameters)
try {
    return Callback_SetParameterDocument(parameters);
} catch (const CBaseException& error) {
    GetNotification().SignalError(u"New parameter document is not accepted by user: \r\n" + error.GetErrorText());
    throw;
}

HRESULT CDTMBase::_GetChannels(IChannelDictionary** channels)
{
    Trace(u"CDTMBase::_GetChannels");
    if (!channels) return E_POINTER;
    *channels = nullptr;
    TryRun(DTMCondition::DtmChannel, [&] { *channels = GetChannelDictionary().Detach(); });
    return S_OK;
}

HRESULT CDTMBase::_GetActiveXGuid(BSTR functionCall, BSTR* classId)
{
    return HandleCall(u"CDTMBase::_GetActiveXGuid", DTMCondition::DtmActiveXInformation, classId,
                      [&](Text& output) { output = GetFunctionManager().FindActiveXClassId(View(functionCall)); });
}

HRESULT CDTMBase::_GetActiveXProgId(BSTR functionCall, BSTR* progId)
{
    return HandleCall(u"CDTMBase::_GetActiveXProgId", DTMCondition::DtmActiveXInformation, progId,
                      [&](Text& output) { output = GetFunctionManager().FindActiveXProgId(View(functionCall)); });
}

HRESULT CDTMBase::_GetFunctions(BSTR operationPhase, BSTR* functions)
{
    constexpr auto here = u"CDTMBase::_GetFunctions";
    return HandleCall(here, DTMCondition::GetFunctions, functions, [&](Text& output) {
        output = GetFunctionManager().GetXML(View(operationPhase));
        AdaptToFrameVersion(output, m_impl->status, &CXMLTagFilterBase::FilterFunctionsDocument, here);
    });
}
