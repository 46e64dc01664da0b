#include "framework/channels/CommonJobBase.h"

#include "framework/IDTMStatus.h"
#include "framework/base/Logger.h"
#include "framework/channels/IConnectionList.h"
#include "framework/communication/CommunicationError.h"

Text CCommonJobBase::GetDTMTag() const { return m_environment.GetDTMStatus().GetTag(); }

std::optional<Text> CCommonJobBase::RunAndGetErrorDocument(const SourceLocation& here,
                                                           const std::function<void()>& work) const
try {
    work();
    return std::nullopt;
} catch (...) {
    const CBaseException error = GetCaughtException(here);
    if (error.GetErrorCode() == BaseErrorCode::CommunicationError) return error.GetDetailText();
    const Text tag = GetDTMTag();
    GetLogger().Log(LogLevel::Error, tag, error.GetLocation(), error.GetErrorText(), error.GetDetailText());
    return BuildCommunicationErrorXML(FdtCommunicationError::UnknownError, tag);
}

void CCommonJobBase::CallChildDTM(const std::function<void()>& call) const
try {
    call();
} catch (...) {
    LogException(GetDTMTag());
}

void CCommonJobBase::QueueAnswer() { m_environment.QueueAnswer(shared_from_this()); }

void CConnectedJobBase::InitializeBase(std::u16string_view invokeId, std::u16string_view reference)
{
    constexpr auto here = u"CConnectedJobBase::InitializeBase";
    if (invokeId.empty() || reference.empty()) throw CBaseException(here, BaseErrorCode::InvalidArgument);
    m_invokeId = invokeId;
    m_communicationReference = reference;
    if (!GetEnvironment().GetConnectionList().Contains(reference))
        throw CBaseException(here, BaseErrorCode::InvalidCommunicationReference);
}

bool CConnectedJobBase::UsesConnection(std::u16string_view reference) const
{
    return reference.empty() || reference == m_communicationReference;
}

void CConnectedJobBase::Execute()
{
    const std::shared_ptr<IConnection> connection =
        GetEnvironment().GetConnectionList().GetConnection(m_communicationReference);
    if (!connection) return;
    const std::optional<Text> failure =
        RunAndGetErrorDocument(u"CConnectedJobBase::Execute", [&] { DoExecute(*connection); });
    if (failure) Finish(*failure);
}

void CConnectedJobBase::Finish(std::u16string_view response)
{
    m_response = response;
    QueueAnswer();
}
