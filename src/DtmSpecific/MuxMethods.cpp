#include "DtmSpecific/MuxMethods.h"

#include "DeviceModel/methods/MethodExceptions.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/ParameterFactory.h"
#include "DtmSpecific/ParameterTable.h"
#include "common/HartProtocol.h"
#include "framework/base/LanguageSupport.h"

namespace {
// Bits of the additional device status, which command 48 reads. c_testResults contains bits of the second byte. The
// other constants are bits of the first byte.
constexpr std::uint8_t c_restarting = 0x80;
constexpr std::uint8_t c_rebuilding = 0x40;
constexpr std::uint8_t c_testing = 0x08;
constexpr std::uint8_t c_testResults[] = {0x20, 0x40};

// Returns false if the multiplexer did not respond.
bool HasOperationEnded(const AdditionalDeviceStatus& status, std::uint8_t bit)
{
    return status.length > 0 && !(status.data[0] & bit);
}

// Also returns true if the multiplexer is busy or did not respond.
bool IsStillRebuilding(const AdditionalDeviceStatus& answer)
{
    const HARTStatus& status = answer.responseStatus;
    if (!status.isCommandResponse || HartResponse::RequiresRetry(status.responseCode)) return true;
    if (answer.length == 0) return status.responseCode == HartResponse::Success;
    return answer.data[0] == c_rebuilding;
}
} // namespace

void CMuxMethod::SendStartCommand(std::uint32_t command)
{
    GetBuiltInFunctions().Send({command});
    m_masks.SetAllBitsInMask16();
    // From now on, every response code except 0 ends the device method. PollAdditionalStatus() is not affected.
    m_masks.SetAllStatusAbortBits();
}

// Returns an empty status if the multiplexer does not respond or the parent DTM closes the connection, because both can
// happen during a restart. Any other exception ends the device method.
AdditionalDeviceStatus CMuxMethod::PollAdditionalStatus()
try {
    return GetBuiltInFunctions().GetMoreStatus();
} catch (const CBuiltInAbortException& error) {
    if (!error.HasNoResponse()) throw;
    return {};
}

void CMuxMethod::SwitchToAMSMode()
{
    GetBuiltInFunctions().ValueAssignInteger(MuxTables::ParameterId(u"mux_mode"), 1);
    GetBuiltInFunctions().SendCommand({.command = HartCommand::WriteMuxMode});
}

void CMuxMethod::WaitWithMessage(std::uint32_t seconds, std::u16string_view textKey)
{
    GetBuiltInFunctions().Delay(seconds, GetLanguageText(textKey));
}

void CMuxMethod::ShowMessage(std::u16string_view textKey)
{
    GetBuiltInFunctions().Acknowledge(GetLanguageText(textKey));
}

void CMuxMethod::ShowResultPage(std::u16string_view textKey)
{
    GetBuiltInFunctions().Acknowledge(GetLanguageText(textKey) + u"\n\n" + GetLanguageText(u"METHOD_END_NOTE"));
}

void CMuxMethod::AbortWithMessage(std::u16string_view textKey)
{
    WaitWithMessage(2, textKey);
    MethodAbort();
}

Text CMethod_reset_method::Execute(const Text&, IMethod*)
{
    SendStartCommand(HartCommand::ResetDevice);
    for (int poll = 0; poll < 60; ++poll) {
        WaitBeforePoll();
        if (!HasOperationEnded(PollAdditionalStatus(), c_restarting) || !TrySwitchToAMSMode()) continue;
        ShowResultPage(u"reset_method_3");
        return {};
    }
    ShowResultPage(u"reset_method_2");
    return {};
}

void CMethod_reset_method::WaitBeforePoll()
try {
    WaitWithMessage(5, u"reset_method_1");
} catch (const cancel_exception&) {
    m_hasUnfinishedRestart = true;
    throw;
}

// Returns false if the multiplexer is busy or does not respond, so that the caller tries again. Returns true even if
// the multiplexer rejects the command, because trying again would not help.
bool CMethod_reset_method::TrySwitchToAMSMode()
try {
    // Set the mask so that SwitchToAMSMode() throws an exception if the multiplexer is busy. If the multiplexer rejects
    // the command, SwitchToAMSMode() returns normally.
    m_masks.SetMask(CHARTBuiltInMasks::AbortOnResponseCode, HartResponse::Busy);
    SwitchToAMSMode();
    return true;
} catch (const CBuiltInAbortException&) {
    return false;
}

Text CMethod_write_mux_mode::Execute(const Text&, IMethod*)
{
    SwitchToAMSMode();
    return {};
}

Text CMethod_self_test_method::Execute(const Text&, IMethod*)
{
    SendStartCommand(HartCommand::SelfTest);
    for (int poll = 0; poll < 5; ++poll) {
        WaitWithMessage(2, u"self_test_method_1");
        const AdditionalDeviceStatus status = PollAdditionalStatus();
        if (!HasOperationEnded(status, c_testing)) continue;
        ShowResultPage(status.data[1] & c_testResults[0]   ? u"self_test_method_3"
                       : status.data[1] & c_testResults[1] ? u"self_test_method_4"
                                                           : u"self_test_method_5");
        return {};
    }
    ShowResultPage(u"self_test_method_2");
    return {};
}

Text CMethod_rebuild_loop::Execute(const Text&, IMethod*)
{
    // The request has two bytes: the loop number (starting at 0) and a zero.
    const std::int32_t request = (AskForChannel() - 1) * 256;
    if (!GetBuiltInFunctions().ValueAssignInteger(MuxTables::ParameterId(u"rebuild_loop_request_data"), request))
        AbortWithMessage(u"rebuild_loop_4");
    m_masks.SetAllBitsInMask17();
    AbortIfRejected(HartCommand::SearchLoopForInstruments,
                    GetBuiltInFunctions().Send({.command = HartCommand::SearchLoopForInstruments}), u"rebuild_loop_5");

    for (int poll = 0; poll < 50; ++poll) {
        WaitWithMessage(2, u"rebuild_loop_6");
        const AdditionalDeviceStatus status = PollAdditionalStatus();
        if (IsStillRebuilding(status)) continue;
        AbortIfRejected(HartCommand::ReadAdditionalStatus, status.responseStatus, u"rebuild_loop_7");
        ShowResultPage(u"rebuild_loop_9");
        return {};
    }
    ShowResultPage(u"rebuild_loop_8");
    return {};
}

std::int32_t CMethod_rebuild_loop::AskForChannel()
{
    constexpr std::u16string_view name = u"loopnum";
    CNumericParameter& channel =
        *CParameterFactory(GetLocalVariables(), nullptr).CreateNumericParameter(2, Text(name), ValueType::EInt16);
    channel.GetValueWrapper().SetInt16(1);
    for (;;) {
        const bool isTaken = GetBuiltInFunctions().GetLocalVarValue(GetLanguageText(u"rebuild_loop_1"), {}, name);
        const std::int32_t number = channel.GetValueWrapper().GetInt32();
        if (isTaken && number >= 1 && number <= 255) return number;
        ShowMessage(u"rebuild_loop_3");
    }
}

void CMethod_rebuild_loop::AbortIfRejected(std::uint32_t command, const HARTStatus& status,
                                           std::u16string_view errorTextKey)
{
    if (status.responseCode == HartResponse::Success) return;
    GetBuiltInFunctions().DisplayResponseStatus(command, status.responseCode);
    AbortWithMessage(errorTextKey);
}
