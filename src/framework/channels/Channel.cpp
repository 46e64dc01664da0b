#include "framework/channels/Channel.h"

#include "common/Conversions.h"
#include "framework/DTMBase.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/base/Paths.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/channels/ChannelCallbackBase.h"
#include "framework/channels/IJobHandlerBase.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/data/DtmDeviceList.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/DTMProxy.h"
#include "framework/frame/IDTMNotification.h"

namespace {

constexpr std::u16string_view c_idPath = u"/FDT/*/@fdt:id";
constexpr std::u16string_view c_tagPath = u"/FDT/*/@fdt:tag";
constexpr std::u16string_view c_tag = u"tag";

// A property that exists only on channels with the Protectable feature.
struct ProtectionProperty
{
    std::u16string_view name;
    std::u16string_view path; // In the parameter document.
    bool isFlag;              // If false, the property is a string.
};
constexpr ProtectionProperty c_protectionProperty{u"protectedByChannelAssignment",
                                                  u"/FDT/*/@protectedByChannelAssignment", true};
constexpr ProtectionProperty c_frameTagProperty{u"frameApplicationTag", u"//@frameApplicationTag", false};

constexpr HRESULT ToResultCode(BaseErrorCode code)
{
    return MakeResult(0x80040000u + static_cast<std::uint32_t>(code));
}

XmlDocument CreateParameterDocument()
{
    return GetXMLLoader().LoadFromString(
        u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTBasicChannelParameterSchema.xml' "
        u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><FDTChannelType><fdt:VersionInformation name=''/>"
        u"</FDTChannelType><FDTBasicChannel fdt:tag='CHANNEL_TAG' fdt:id='CHANNEL_ID'/></FDT>",
        false);
}

XmlDocument CreateProtocolDocument()
{
    return GetXMLLoader().LoadFromString(u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' "
                                         u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories/></FDT>",
                                         false);
}

XmlDocument LoadParameterDocument(std::u16string_view xml, bool validate)
{
    XmlDocument document = GetXMLLoader().LoadFromString(xml, validate);
    const Text tag = CXMLUtilities::GetNodeValue(document, c_tagPath);
    if (tag.find(u'/') != Text::npos)
        throw CBaseException(u"CChannel::ValidateChannelParameters", BaseErrorCode::InvalidCharacterInTag, tag);
    return document;
}

} // namespace

CChannel::CChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler, CChannelCallbackBase* callback,
                   const std::uint32_t* channelNumber)
    : m_features(features),
      m_dtm(&owner),
      m_jobHandler(jobHandler),
      m_callback(callback),
      m_channelNumber(channelNumber),
      m_parameters(CreateParameterDocument()),
      m_protocols(CreateProtocolDocument())
{
}

void CChannel::Detach()
{
    m_dtm = nullptr;
    m_jobHandler = nullptr;
    m_callback = nullptr;
}

bool CChannel::OffersInterface(const GUID& interfaceId) const
{
    if (interfaceId == IFdtCommunication::iid || interfaceId == IFdtFunctionBlockData::iid)
        return m_features & (ScanAndCommunication | CommunicationOnly);
    if (interfaceId == IFdtChannelScan::iid || interfaceId == IFdtChannelSubTopology::iid ||
        interfaceId == IFdtChannelSubTopology2::iid)
        return m_features & ScanAndCommunication;
    return true;
}

CDTMBase& CChannel::GetDTM() const
{
    if (!m_dtm) throw CBaseException(u"CChannel", BaseErrorCode::NotInitialized);
    return *m_dtm;
}

Text CChannel::GetDTMTag() const { return m_dtm ? m_dtm->GetStatus().GetTag() : Text(); }
void CChannel::VerifyCondition(DTMCondition condition) const { GetDTM().GetStatus().VerifyCondition(condition); }
IRepository& CChannel::GetRepository() const { return GetDTM().GetPersistenceManager().GetRepository(); }

HRESULT CChannel::RunAndLogErrors(const std::function<void()>& work)
{
    // The frame application may release the DTM during `work`, so hold a reference.
    const ComPtr<IUnknown> dtm = m_dtm ? m_dtm->GetComObject() : nullptr;
    try {
        work();
    } catch (...) {
        LogException(GetDTMTag());
    }
    return S_OK;
}

HRESULT CChannel::RunAndReturnResult(BSTR* result, const std::function<void(Text& output)>& work)
{
    if (!result) return E_POINTER;
    Text output;
    RunAndLogErrors([&] { work(output); });
    *result = AllocateBstr(output);
    return S_OK;
}

HRESULT CChannel::RunAndReturnResult(VARIANT_BOOL* result, const std::function<void()>& work)
{
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    return RunAndLogErrors(work);
}

HRESULT CChannel::ForwardToJobHandler(DTMCondition condition, VARIANT_BOOL* result,
                                      const std::function<void(IJobHandlerBase&)>& work)
{
    return RunAndReturnResult(result, [&] {
        VerifyCondition(condition);
        if (!m_jobHandler) throw CBaseException(u"CChannel", BaseErrorCode::NotInitialized);
        work(*m_jobHandler);
    });
}

// IChannelConfiguration

HRESULT CChannel::SetParameterXML(BSTR parameters)
{
    if (m_id.empty()) return ToResultCode(BaseErrorCode::NotInitialized);
    if (IsProtected()) return ToResultCode(BaseErrorCode::ChannelProtected);
    HRESULT result = ToResultCode(BaseErrorCode::InvalidXml);
    RunAndLogErrors([&] {
        m_parameters = LoadParameterDocument(View(parameters), false);
        StoreProperties(m_parameters);
        result = S_OK;
    });
    return result;
}

HRESULT CChannel::GetParameterXML(BSTR* parameters)
{
    if (!parameters) return E_POINTER;
    *parameters = nullptr;
    if (m_id.empty()) return ToResultCode(BaseErrorCode::NotInitialized);
    return RunAndLogErrors([&] { *parameters = AllocateBstr(BuildParameterXML()); });
}

HRESULT CChannel::IsChannelProtected(VARIANT_BOOL* isProtected)
{
    return RunAndReturnResult(isProtected, [&] {
        if (!(m_features & Protectable)) return;
        const Text value = VariantToText(GetRepository().GetItem(GetRepositoryKey(c_protectionProperty.name)));
        *isProtected = ToVariantBool(CConversions::to_bool(value));
    });
}

bool CChannel::IsProtected()
{
    VARIANT_BOOL isProtected = VARIANT_FALSE;
    IsChannelProtected(&isProtected);
    return isProtected == VARIANT_TRUE;
}

HRESULT CChannel::GetChannelFeatures(std::uint32_t* features)
{
    if (!features) return E_POINTER;
    *features = m_features;
    return S_OK;
}

HRESULT CChannel::GetChannelId(BSTR* channelId)
{
    return RunAndReturnResult(channelId, [&](Text& output) { output = m_id; });
}

HRESULT CChannel::SetChannelId(BSTR channelId)
{
    return RunAndLogErrors([&] {
        if (View(channelId) == m_id) return;
        if (!m_id.empty()) {
            GetLogger().Log(LogLevel::Warning, GetDTMTag(), u"CChannel::SetChannelId",
                            u"Channel ID ignored. Already set!", View(channelId));
            return;
        }
        CXMLUtilities::SetNodeValue(m_parameters, c_idPath, View(channelId));
        m_id = CXMLUtilities::GetNodeValue(m_parameters, c_idPath);
        StoreProperties(m_parameters);
    });
}

HRESULT CChannel::GetChannelTag(BSTR* channelTag)
{
    return RunAndReturnResult(
        channelTag, [&](Text& output) { output = VariantToText(GetRepository().GetItem(GetRepositoryKey(c_tag))); });
}

HRESULT CChannel::SetChannelTag(BSTR channelTag)
{
    return RunAndLogErrors([&] { StoreProperty(c_tag, View(channelTag)); });
}

HRESULT CChannel::GetSupportedProtocolsXML(BSTR* protocols)
{
    if (!protocols) return E_POINTER;
    *protocols = nullptr;
    if (!CXMLUtilities::HasNode(m_protocols, u"//fdt:BusCategory")) return ToResultCode(BaseErrorCode::NotInitialized);
    const Text xml = m_protocols.ToXml();
    RunAndLogErrors([&] { GetXMLLoader().Validate(u"CChannel::GetSupportedProtocolsXML", xml, true); });
    *protocols = AllocateBstr(xml);
    return S_OK;
}

HRESULT CChannel::AddSupportedProtocol(BSTR protocolId, BSTR protocolName)
{
    return RunAndLogErrors([&] {
        const XmlNode category = XmlNode::CreateElement(u"fdt:BusCategory");
        category.SetAttribute(u"busCategory", View(protocolId));
        category.SetAttribute(u"busCategoryName", View(protocolName));
        const XmlNode entry = XmlNode::CreateElement(u"fdt:CommunicationTypeEntry");
        entry.SetAttribute(u"communicationType", u"supported");
        category.Append(entry);
        m_protocols.SelectOne(u"//fdt:BusCategories").Append(category);
    });
}

// IFdtChannel

// Returns the key under which the DTM's data set stores a channel property, such as the tag.
Text CChannel::GetRepositoryKey(std::u16string_view name) const
{
    return u"ChannelProperty::" + m_id + u"::" + Text(name);
}

void CChannel::StoreProperty(std::u16string_view name, std::u16string_view value)
{
    GetRepository().SetItem(GetRepositoryKey(name), Variant(value));
}

void CChannel::StoreProperties(const XmlDocument& parameters)
{
    StoreProperty(c_tag, CXMLUtilities::GetNodeValue(parameters, c_tagPath));
    if (!(m_features & Protectable)) return;
    for (const ProtectionProperty& property : {c_protectionProperty, c_frameTagProperty}) {
        const Text value = CXMLUtilities::GetNodeValue(parameters, property.path);
        if (value.empty()) continue;
        StoreProperty(property.name,
                      property.isFlag ? CConversions::bool_to_string(CConversions::to_bool(value)) : value);
    }
}

void CChannel::CopyPropertiesToDocument(const XmlDocument& parameters) const
{
    const auto write = [&](std::u16string_view name, std::u16string_view path) {
        CXMLUtilities::SetNodeValue(parameters, path, VariantToText(GetRepository().GetItem(GetRepositoryKey(name))));
    };
    write(c_tag, c_tagPath);
    if (!(m_features & Protectable)) return;
    for (const ProtectionProperty& property : {c_protectionProperty, c_frameTagProperty}) {
        try {
            write(property.name, property.path);
        } catch (const std::runtime_error&) {
            // The property was never stored, so leave the document as it is.
        }
    }
}

Text CChannel::BuildParameterXML() const
{
    CXMLUtilities::SetNodeValue(m_parameters, c_idPath, m_id);
    CopyPropertiesToDocument(m_parameters);
    return m_parameters.ToXml();
}

HRESULT CChannel::GetChannelPath(BSTR* channelPath)
{
    return RunAndReturnResult(channelPath, [&](Text& output) {
        VerifyCondition(DTMCondition::FdtChannel);
        output = CombineUrlPath(GetDTM().GetStatus().GetSystemTag(), m_id);
    });
}

HRESULT CChannel::GetChannelParameters(BSTR, BSTR protocolId, BSTR* parameters)
{
    return RunAndReturnResult(parameters, [&](Text& output) {
        VerifyCondition(DTMCondition::FdtChannel);
        if (m_callback) output = m_callback->Callback_GetChannelParameters(m_id, ToText(protocolId));
        if (EqualsIgnoringCase(output, u"UNSUPPORTED")) {
            output.clear();
            return;
        }
        if (!output.empty()) return;
        if (IsProtocolSupported(View(protocolId))) {
            if (!m_id.empty()) output = BuildParameterXML();
            return;
        }
        const XmlDocument document = CreateParameterDocument();
        CopyPropertiesToDocument(document);
        CXMLUtilities::SetNodeValue(document, c_idPath, m_id);
        GetLogger().Log(LogLevel::Warning, GetDTMTag(), u"CChannel::GetChannelParameters",
                        u"Protocol is not supported. Did you forget to call AddSupportedProtocol()?", View(protocolId));
        output = document.ToXml();
    });
}

HRESULT CChannel::SetChannelParameters(BSTR, BSTR protocolId, BSTR parameters, VARIANT_BOOL* result)
{
    constexpr auto here = u"CChannel::SetChannelParameters";
    bool isLocked = false;
    const HRESULT status = RunAndReturnResult(result, [&] {
        VerifyCondition(DTMCondition::FdtChannel);
        isLocked = GetDTM().GetPersistenceManager().LockDataSet();
        if (!isLocked) throw CBaseException(here, BaseErrorCode::DataSetNotLockable);

        const XmlDocument document = LoadParameterDocument(View(parameters), true);
        if (CXMLUtilities::GetNodeValue(document, c_idPath) != m_id)
            throw CBaseException(u"CChannel::ValidateChannelParameters", BaseErrorCode::InvalidXml, View(parameters));
        if (m_callback && !m_callback->Callback_SetChannelParameters(m_id, ToText(protocolId), ToText(parameters)))
            throw CBaseException(here, BaseErrorCode::ChannelParametersNotAccepted, m_id);
        VerifyProtocolSupported(View(protocolId));
        StoreProperties(document);
        GetDTM().GetNotification().SignalSaveRequest();
        *result = VARIANT_TRUE;
    });
    if (!m_dtm || status != S_OK) return status;
    if (isLocked) RunAndLogErrors([&] { GetDTM().GetPersistenceManager().UnlockDataSet(); });
    if (*result != VARIANT_TRUE)
        RunAndLogErrors([&] { GetDTM().GetNotification().SignalError(u"SetChannelParameters failed!"); });
    return S_OK;
}

// IFdtCommunication and IFdtChannelScan
//
// The channel checks each request and passes it to the job handler, which executes it.

bool CChannel::IsProtocolSupported(std::u16string_view protocolId) const
{
    for (const XmlNode& protocol : m_protocols.Select(u"//@busCategory"))
        if (EqualsIgnoringCase(protocol.InnerText(), protocolId)) return true;
    return false;
}

void CChannel::VerifyProtocolSupported(std::u16string_view protocolId) const
{
    if (!IsProtocolSupported(protocolId))
        throw CBaseException(u"CChannel", BaseErrorCode::ProtocolNotSupported, protocolId);
}

HRESULT CChannel::Abort(BSTR request)
{
    VARIANT_BOOL ignored = VARIANT_FALSE;
    return ForwardToJobHandler(DTMCondition::Abort, &ignored,
                               [&](IJobHandlerBase& jobs) { jobs.Abort(request, m_channelNumber); });
}

HRESULT CChannel::ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                                 VARIANT_BOOL* result)
{
    return ForwardToJobHandler(DTMCondition::ConnectRequest, result, [&](IJobHandlerBase& jobs) {
        VerifyProtocolSupported(View(protocolId));
        jobs.ConnectRequest(callback, invokeId, protocolId, request, result, m_channelNumber);
    });
}

HRESULT CChannel::DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result)
{
    return ForwardToJobHandler(DTMCondition::DisconnectRequest, result, [&](IJobHandlerBase& jobs) {
        jobs.DisconnectRequest(invokeId, request, result, m_channelNumber);
    });
}

HRESULT CChannel::TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result)
{
    return ForwardToJobHandler(DTMCondition::TransactionRequest, result, [&](IJobHandlerBase& jobs) {
        jobs.TransactionRequest(invokeId, request, result, m_channelNumber);
    });
}

HRESULT CChannel::ScanRequest(BSTR reference, VARIANT_BOOL* result)
{
    return ForwardToJobHandler(DTMCondition::SubTopologyScanRequest, result,
                               [&](IJobHandlerBase& jobs) { jobs.ScanRequest(reference, result, m_channelNumber); });
}

HRESULT CChannel::ScanRequest(BSTR reference, BSTR request, VARIANT_BOOL* result)
{
    return ForwardToJobHandler(DTMCondition::ScanRequest, result, [&](IJobHandlerBase& jobs) {
        jobs.ScanRequestWithDocument(reference, request, result, m_channelNumber);
    });
}

HRESULT CChannel::CancelAction(BSTR reference, VARIANT_BOOL* result)
{
    return ForwardToJobHandler(DTMCondition::CancelAction, result,
                               [&](IJobHandlerBase& jobs) { jobs.CancelAction(reference, result, m_channelNumber); });
}

HRESULT CChannel::GetSupportedProtocols(BSTR* protocols)
{
    return RunAndReturnResult(protocols, [&](Text& output) {
        VerifyCondition(DTMCondition::GetSupportedProtocols);
        Bstr xml;
        GetSupportedProtocolsXML(xml.Out());
        output = xml.View();
    });
}

// Sequences of requests are not supported, so the Sequence functions always set `result` to VARIANT_FALSE.
HRESULT CChannel::SequenceBegin(BSTR, VARIANT_BOOL* result)
{
    return RunAndReturnResult(result, [] {});
}
HRESULT CChannel::SequenceStart(BSTR, VARIANT_BOOL* result)
{
    return RunAndReturnResult(result, [] {});
}
HRESULT CChannel::SequenceEnd(BSTR, VARIANT_BOOL* result)
{
    return RunAndReturnResult(result, [] {});
}

HRESULT CChannel::UnnamedMethod7(BSTR, VARIANT_BOOL* result)
{
    return RunAndReturnResult(result, [&] { VerifyCondition(DTMCondition::FdtFunctionBlockData); });
}

HRESULT CChannel::GetFunctionBlockData(BSTR, BSTR* functionBlockData)
{
    if (!functionBlockData) return E_POINTER;
    *functionBlockData = nullptr;
    return RunAndLogErrors([&] {
        VerifyCondition(DTMCondition::FdtFunctionBlockData);
        *functionBlockData = AllocateBstr(u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTFailSafeDataSchema.xml' "
                                          u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' />");
    });
}

// IFdtChannelSubTopology and IFdtChannelSubTopology2

// Checks that the channel supports at least one of the protocols that the child DTM requires. If not, throws
// CBaseException (ProtocolNotSupported).
void CChannel::VerifyChildProtocols(CDTMProxy& child) const
{
    CDTMParameterDocument document;
    child.GetParameterDocument(document);
    for (const XmlNode& category :
         document.GetDocument().Select(u"//fdt:DtmDeviceType/fdt:BusCategories/fdt:BusCategory")) {
        // A protocol is required if its communication type is "required" or missing.
        const bool isNeeded =
            !CXMLUtilities::HasNode(category, u"./fdt:CommunicationTypeEntry/@communicationType") ||
            CXMLUtilities::HasNode(category, u"./fdt:CommunicationTypeEntry[@communicationType='required']");
        if (isNeeded && IsProtocolSupported(category.AttributeValue(u"busCategory").value_or(Text()))) return;
    }
    throw CBaseException(u"CChannel::ValidateAddChild", BaseErrorCode::ProtocolNotSupported);
}

HRESULT CChannel::ValidateAddChild(BSTR systemTag, VARIANT_BOOL* result)
{
    return RunAndReturnResult(result, [&] {
        VerifyCondition(DTMCondition::ValidateAddChild);
        CDTMProxy child(GetDTM().GetContainerServices(), View(systemTag));
        VerifyChildProtocols(child);
        *result = ToVariantBool(m_callback && m_callback->Callback_ValidateChild(m_id, child, true));
    });
}

HRESULT CChannel::ValidateRemoveChild(BSTR systemTag, VARIANT_BOOL* result)
{
    return RunAndReturnResult(result, [&] {
        VerifyCondition(DTMCondition::ValidateRemoveChild);
        CDTMProxy child(GetDTM().GetContainerServices(), View(systemTag));
        *result = ToVariantBool(m_callback && m_callback->Callback_ValidateChild(m_id, child, false));
    });
}

HRESULT CChannel::OnAddChild(BSTR systemTag)
{
    return RunAndLogErrors([&] {
        VerifyCondition(DTMCondition::OnAddChild);
        CDTMProxy child(GetDTM().GetContainerServices(), View(systemTag));
        if (m_callback) m_callback->Callback_OnChildChanged(m_id, child, true);
    });
}

HRESULT CChannel::OnRemoveChild(BSTR systemTag)
{
    return RunAndLogErrors([&] {
        VerifyCondition(DTMCondition::OnRemoveChild);
        CDTMProxy child(GetDTM().GetContainerServices(), View(systemTag));
        if (m_callback) m_callback->Callback_OnChildChanged(m_id, child, false);
    });
}

HRESULT CChannel::SetChildrenAddresses(BSTR deviceList, BSTR* newDeviceList)
{
    constexpr auto here = u"CChannel::SetChildrenAdresses";
    return RunAndReturnResult(newDeviceList, [&](Text& output) {
        VerifyCondition(DTMCondition::SetChildrenAddresses);
        if (!m_callback) throw CBaseException(here, BaseErrorCode::NotInitialized);
        CDtmDeviceList devices;
        devices.LoadFromXML(View(deviceList));
        m_callback->Callback_SetChildrenAddresses(m_id, devices);
        Text changed = devices.GetXML();
        GetXMLLoader().Validate(here, changed, true);
        output = std::move(changed);
    });
}
