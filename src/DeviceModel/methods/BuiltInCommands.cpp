#include "DeviceModel/methods/BuiltInCommands.h"

#include "DeviceModel/commands/IHARTCommunication.h"
#include "DeviceModel/commands/IIdentificationService.h"
#include "DeviceModel/methods/HARTBuiltInMasks.h"
#include "DeviceModel/methods/MethodEnvironment.h"
#include "DeviceModel/methods/MethodExceptions.h"
#include "common/Conversions.h"
#include "common/HartProtocol.h"
#include "framework/base/BaseException.h"
#include "platform/Clock.h"
#include "platform/Format.h"

#include <algorithm>

using namespace std::chrono_literals;

void CHARTBuiltInComBase::Execute()
try {
    for (std::uint32_t retry = 0; !TryExecute(); ++retry) {
        Clock::Sleep(200ms);
        if (retry == CHARTBuiltInMasks::c_retryLimit)
            throw CBuiltInAbortException(AbortReason::TooManyRetries,
                                         Format(u"The number of retries is %d, it is exceeded", retry));
    }
} catch (const CBuiltInAbortException&) {
    throw;
} catch (...) {
    const CBaseException error = GetCaughtException(u"CHARTBuiltInComBase::Execute");
    throw CBuiltInAbortException(AbortReason::CommandFailed, error.GetErrorText(), true);
}

void CHARTBuiltInComBase::CheckAbortMasks(const HARTStatus& status) const
{
    const auto mask = status.isCommandResponse ? CHARTBuiltInMasks::AbortOnResponseCode
                                               : CHARTBuiltInMasks::AbortOnCommunicationError;
    if (m_masks.Matches(CHARTBuiltInMasks::AbortOnDeviceStatus, status.deviceStatus) ||
        m_masks.Matches(mask, status.responseCode))
        throw CBuiltInAbortException(AbortReason::AbortMaskMatched, {});
}

bool CHARTBuiltInComBase::MatchesRetryMask(const HARTStatus& status) const
{
    const auto mask = status.isCommandResponse ? CHARTBuiltInMasks::RetryOnResponseCode
                                               : CHARTBuiltInMasks::RetryOnCommunicationError;
    return m_masks.Matches(CHARTBuiltInMasks::RetryOnDeviceStatus, status.deviceStatus) ||
           m_masks.Matches(mask, status.responseCode);
}

bool CHARTBuiltInComBase::TryReadAdditionalStatus(HARTStatus& status, Text& hexData) const
{
    hexData =
        m_environment.GetCommunication().ExecuteCommandData({.command = HartCommand::ReadAdditionalStatus}, status);
    if (m_masks.Matches(CHARTBuiltInMasks::AbortOnAdditionalStatus, status.deviceStatus))
        throw CBuiltInAbortException(AbortReason::AbortMaskMatched, {});
    return !m_masks.Matches(CHARTBuiltInMasks::RetryOnAdditionalStatus, status.deviceStatus);
}

bool CBuiltInSend::TryExecute()
{
    m_status = m_environment.GetCommunication().ExecuteCommand(m_command);
    CheckAbortMasks(m_status);
    if (MatchesRetryMask(m_status)) return false;
    if (!(m_status.deviceStatus & HartDeviceStatus::MoreStatusAvailable)) return true;
    HARTStatus ignored;
    Text data;
    return TryReadAdditionalStatus(ignored, data);
}

bool CBuiltInGetMoreStatus::TryExecute()
{
    IIdentificationService& identification = m_environment.GetIdentificationService();
    if (!identification.IsExpectedDeviceTypeConnected())
        throw CBuiltInAbortException(AbortReason::WrongDevice, u"Wrong device or no device available",
                                     !identification.IsWrongDeviceTypeConnected());
    Text response;
    m_status = {};
    const bool isDone = TryReadAdditionalStatus(m_status.responseStatus, response);
    if (response.empty()) return isDone;
    const std::vector<std::uint8_t> data = CConversions::to_byte_array(response, false);
    m_status.length = std::min(data.size(), m_status.data.size());
    std::copy_n(data.begin(), m_status.length, m_status.data.begin());
    return isDone;
}
