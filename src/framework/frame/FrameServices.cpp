#include "framework/frame/FrameServices.h"

#include "common/Conversions.h"
#include "fdt/IDtmParameter.h"
#include "fdt/IFdtActiveX.h"
#include "fdt/IFdtDialog.h"
#include "fdt/IFdtTopology.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/base/MessageDecoupler.h"
#include "framework/base/XMLLoader.h"
#include "framework/channels/DTMChannels.h"
#include "framework/data/DeviceType.h"
#include "framework/frame/FrameInterfaces.h"

#include <atomic>

// In log entries, FrameServices is called CDTMBaseImpl, because users search their logs for the name CDTMBaseImpl.

namespace {

std::atomic<std::int32_t> g_unreleasedLookupCount = 0;

void AppendSystemTags(const XmlDocument& document, std::vector<Text>& systemTags)
{
    for (const XmlNode& systemTag : document.Select(u"//DtmSystemTag/@systemTag"))
        systemTags.push_back(systemTag.InnerText());
}

CBaseException CreateFrameCallException(const SourceLocation& here, std::u16string_view method, HRESULT result)
{
    return {here, BaseErrorCode::FrameCallFailed, Text(method) + u" hr=" + CConversions::long_to_string(result)};
}

} // namespace

std::int32_t FrameServices::GetUnreleasedLookupCount() { return g_unreleasedLookupCount; }

ComPtr<IFdtContainer> FrameServices::GetContainer() const { return m_frameInterfaces.GetContainer(); }

void FrameServices::LogWarning(const SourceLocation& here, std::u16string_view message,
                               std::u16string_view detail) const
{
    GetLogger().Log(LogLevel::Warning, m_status.GetTag(), here, message, detail);
}

bool FrameServices::OpenActiveXRequest(std::u16string_view functionCall)
try {
    m_status.VerifyOutgoingCondition(DTMOutgoingCondition::FdtActiveX);
    const auto userInterfaces = GetContainer().As<IFdtActiveX>();
    if (!userInterfaces) return false;
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = userInterfaces->OpenActiveXControlRequest(Bstr(m_status.GetSystemTag()).Get(),
                                                                     Bstr(functionCall).Get(), &isAccepted);
    return Succeeded(result) && isAccepted == VARIANT_TRUE;
} catch (...) {
    LogException(m_status.GetTag());
    return false;
}

bool FrameServices::CloseActiveXRequest(std::u16string_view invokeId, bool sendLater)
try {
    m_status.VerifyOutgoingCondition(DTMOutgoingCondition::FdtActiveX);
    if (sendLater) return m_closeRequestPoster.PostCloseRequest(Text(invokeId));

    const auto userInterfaces = GetContainer().As<IFdtActiveX>();
    if (!userInterfaces) return false;
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = userInterfaces->CloseActiveXControlRequest(Bstr(invokeId).Get(), &isAccepted);
    if (Succeeded(result) && isAccepted == VARIANT_TRUE) return true;
    LogWarning(u"CDTMBaseImpl::CloseActiveXRequest", u"IFdtActiveX::CloseActiveXControlRequest failed!",
               CConversions::long_to_string(result));
    return false;
} catch (...) {
    LogException(m_status.GetTag());
    return false;
}

bool FrameServices::CallDataSetMethod(const SourceLocation& here, DTMOutgoingCondition condition, DataSetMethod method,
                                      std::u16string_view successMessage, std::u16string_view failureMessage) const
{
    try {
        m_status.VerifyOutgoingCondition(condition);
        const Text systemTag = m_status.GetSystemTag();
        const ComPtr<IFdtContainer> container = GetContainer();
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        if (container && Succeeded(((*container).*method)(Bstr(systemTag).Get(), &isAccepted)) &&
            isAccepted == VARIANT_TRUE) {
            GetLogger().Log(LogLevel::LibraryTrace, m_status.GetTag(), here, successMessage, systemTag);
            return true;
        }
    } catch (...) {
        LogException(m_status.GetTag());
    }
    LogWarning(here, failureMessage);
    return false;
}

bool FrameServices::LockDataSet()
{
    return CallDataSetMethod(u"CDTMBaseImpl::LockDataSet", DTMOutgoingCondition::LockDataSet,
                             &IFdtContainer::LockDataSet, u"DataSet was successfully locked",
                             u"Cannot lock DTM dataset");
}

bool FrameServices::UnlockDataSet()
{
    return CallDataSetMethod(u"CDTMBaseImpl::UnlockDataSet", DTMOutgoingCondition::UnlockDataSet,
                             &IFdtContainer::UnlockDataSet, u"DataSet was successfully unlocked",
                             u"UnlockDataSet failed!");
}

ComPtr<IUnknown> FrameServices::GetDTMForSystemTag(std::u16string_view systemTag)
{
    constexpr auto here = u"CDTMBaseImpl::GetDTMForSystemTag";
    GetLogger().Log(LogLevel::LibraryTrace, m_status.GetTag(), here, {});
    ++g_unreleasedLookupCount;
    try {
        m_status.VerifyOutgoingCondition(DTMOutgoingCondition::FdtTopology);
        const auto topology = GetContainer().As<IFdtTopology>();
        if (!topology) return nullptr;
        ComPtr<IUnknown> dtm;
        if (Succeeded(topology->GetDtm(Bstr(systemTag).Get(), dtm.Out()))) return dtm;
        LogWarning(here, u"SystemTag not found!");
    } catch (...) { // The caller only needs to know that there is no DTM.
    }
    return nullptr;
}

bool FrameServices::ReleaseDTMForSystemTag(std::u16string_view systemTag)
{
    constexpr auto here = u"CDTMBaseImpl::ReleaseDTMForSystemTag";
    GetLogger().Log(LogLevel::LibraryTrace, m_status.GetTag(), here, {});
    --g_unreleasedLookupCount;
    try {
        m_status.VerifyOutgoingCondition(DTMOutgoingCondition::FdtTopology);
        const auto topology = GetContainer().As<IFdtTopology>();
        VARIANT_BOOL isAccepted = VARIANT_FALSE;
        if (topology && Succeeded(topology->ReleaseDtm(Bstr(systemTag).Get(), &isAccepted)) &&
            isAccepted == VARIANT_TRUE)
            return true;
    } catch (...) { // Continue with the warning below.
    }
    LogWarning(here, u"ReleaseDTMForSystemTag failed!");
    return false;
}

bool FrameServices::IsProtocolRequired(std::u16string_view systemTag, std::u16string_view protocolId)
{
    ComPtr<IUnknown> dtm = GetDTMForSystemTag(systemTag);
    if (!dtm) return false;
    bool isRequired = false;
    try {
        isRequired = RequiresProtocol(dtm, protocolId);
    } catch (...) {
        LogException(m_status.GetTag());
    }
    // Release the pointer first, because ReleaseDTMForSystemTag() may shut down the DTM.
    dtm = nullptr;
    ReleaseDTMForSystemTag(systemTag);
    return isRequired;
}

bool FrameServices::RequiresProtocol(const ComPtr<IUnknown>& dtm, std::u16string_view protocolId) const
{
    const auto parameters = dtm.As<IDtmParameter>();
    Bstr xml;
    if (!parameters || Failed(parameters->GetParameters(Bstr(u"FDT").Get(), xml.Out()))) return false;

    const XmlDocument protocols =
        GetXMLLoader().LoadFromString(CDeviceType(xml, &m_status).ExtractRequiredProtocols(), true);
    GetLogger().Log(LogLevel::LibraryTrace, m_status.GetTag(), u"CDTMBaseImpl::IsProtocolRequired",
                    u"Required protocols of the child DTM", protocols.ToXml());
    for (const XmlNode& required : protocols.Select(u"//fdt:BusCategory/@busCategory")) {
        if (EqualsIgnoringCase(required.InnerText(), protocolId)) return true;
    }
    return false;
}

void FrameServices::GetLinkedDTMs(std::u16string_view parentSystemTag, std::u16string_view channelPath,
                                  std::vector<Text>& linkedSystemTags)
try {
    constexpr auto here = u"CDTMBaseImpl::GetLinkedDTMs";
    const auto topology = GetContainer().As<IFdtTopology>();
    m_status.VerifyOutgoingCondition(DTMOutgoingCondition::FdtTopology);
    if (!topology) {
        LogWarning(here, u"Container application does not suppoert IFdtTopology");
        return;
    }
    Bstr children;
    const HRESULT result = topology->GetChildren(Bstr(parentSystemTag).Get(), Bstr(channelPath).Get(), children.Out());
    if (Failed(result)) {
        LogWarning(here, u"IFdtContainer::GetChildNodes failed!", CConversions::long_to_string(result));
        return;
    }
    AppendSystemTags(GetXMLLoader().LoadFromString(children, true, GetFdtNamespaces()), linkedSystemTags);
} catch (...) {
    LogException(m_status.GetTag());
}

Text FrameServices::UserDialog(std::u16string_view messageDocument)
{
    try {
        m_status.VerifyOutgoingCondition(DTMOutgoingCondition::FdtDialog);
        const auto dialog = GetContainer().As<IFdtDialog>();
        Bstr response;
        if (dialog && Succeeded(dialog->UserDialog(Bstr(m_status.GetSystemTag()).Get(), Bstr(messageDocument).Get(),
                                                   response.Out())))
            return Text(response);
        LogWarning(u"CDTMBaseImpl::UserDialog", u"UserDialog failed!");
    } catch (...) {
        LogException(m_status.GetTag());
    }
    return {};
}

ComPtr<IFdtTopology> FrameServices::GetTopology(const SourceLocation& here) const
{
    m_status.VerifyOutgoingCondition(DTMOutgoingCondition::FdtTopology);
    if (auto topology = GetContainer().As<IFdtTopology>()) return topology;
    throw CBaseException(here, BaseErrorCode::InterfaceNotSupported, u"IFdtTopology");
}

// Returns the path by which the frame application identifies the channel.
Bstr FrameServices::GetChannelPath(std::u16string_view channelId) const
{
    Bstr path;
    ThrowIfFailed(m_channels.FindChannelByName(channelId)->GetChannelPath(path.Out()));
    return path;
}

void FrameServices::GetChildren(std::u16string_view channelId, std::vector<Text>& childSystemTags)
try {
    constexpr auto here = u"CDTMBaseImpl::GetChildren";
    const ComPtr<IFdtTopology> topology = GetTopology(here);
    const Bstr path = GetChannelPath(channelId);
    Bstr children;
    const HRESULT result = topology->GetChildren(Bstr(m_status.GetSystemTag()).Get(), path.Get(), children.Out());
    if (Failed(result)) throw CreateFrameCallException(here, u"IFdtTopology::GetChildren", result);
    AppendSystemTags(GetXMLLoader().LoadFromString(children, false), childSystemTags);
} catch (...) {
    RethrowException(u"CDTMBaseImpl::GetChildren");
}

void FrameServices::DeleteChild(std::u16string_view channelId, std::u16string_view child)
try {
    constexpr auto here = u"CDTMBaseImpl::DeleteChild";
    const ComPtr<IFdtTopology> topology = GetTopology(here);
    const Bstr path = GetChannelPath(channelId);
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = topology->DeleteChild(Bstr(child).Get(), path.Get(), &isAccepted);
    if (Failed(result) || isAccepted == VARIANT_FALSE)
        throw CreateFrameCallException(here, u"IFdtTopology::DeleteChild", result);
} catch (...) {
    RethrowException(u"CDTMBaseImpl::DeleteChild");
}

Text FrameServices::CreateChild(std::u16string_view channelId, std::u16string_view child)
try {
    constexpr auto here = u"CDTMBaseImpl::CreateChild";
    const ComPtr<IFdtTopology> topology = GetTopology(here);
    const Bstr path = GetChannelPath(channelId);
    Bstr response;
    const HRESULT result = topology->CreateChild(Bstr(child).Get(), path.Get(), response.Out());
    if (Failed(result)) throw CreateFrameCallException(here, u"IFdtTopology::CreateChild", result);
    return Text(response);
} catch (...) {
    RethrowException(u"CDTMBaseImpl::CreateChild");
}
