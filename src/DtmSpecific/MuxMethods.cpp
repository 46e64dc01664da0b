#include "DtmSpecific/MuxMethods.h"

#include "DeviceModel/methods/MethodExceptions.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/ParameterFactory.h"
#include "DtmSpecific/ParameterTable.h"
#include "common/HartProtocol.h"
#include "framework/base/LanguageSupport.h"

namespace {
// Bits of the first two bytes of the additional status.
constexpr std::uint8_t c_restarting = 0x80;
constexpr std::uint8_t c_rebuilding = 0x40;
constexpr std::uint8_t c_testing = 0x08;
constexpr std::uint8_t c_testResults[] = {0x20, 0x40};

// An answer without data says nothing.
bool HasEnded(const AdditionalStatus& status, std::uint8_t bit) { return status.length > 0 && !(status.data[0] & bit); }

// Nor does one of a busy multiplexer, or one that was disturbed on the line. A refusal is an end.
bool IsStillSearching(const AdditionalStatus& answer)
{
    const HARTStatus& status = answer.status;
    if (!status.isCommandResponse || HartResponse::WantsRetry(status.commStatus)) return true;
    if (answer.length == 0) return status.commStatus == HartResponse::Success;
    return answer.data[0] == c_rebuilding;
}
} // namespace

void CMuxMethod::Begin(std::uint32_t command)
{
    GetLibrary().Send({command});
    m_masks.SetAllBitsInMask16();
    m_masks.SetAllStatusAbortBits();
}

// A multiplexer that restarts does not answer, and the parent may close the connection.
AdditionalStatus CMuxMethod::Poll()
try {
    return GetLibrary().GetMoreStatus();
} catch (const CBuiltInAbortException& error) {
    if (!error.HasNoAnswer()) throw;
    return {};
}

void CMuxMethod::PassCommandsOn()
{
    GetLibrary().ValueAssignInteger(MuxTables::ParameterId(u"mux_mode"), 1);
    GetLibrary().SendCommand({.command = HartCommand::WriteMuxMode});
}

void CMuxMethod::Delay(std::uint32_t seconds, std::u16string_view key)
{
    GetLibrary().Delay(seconds, GetLanguageText(key));
}

void CMuxMethod::Acknowledge(std::u16string_view key) { GetLibrary().Acknowledge(GetLanguageText(key)); }

void CMuxMethod::Finish(std::u16string_view key)
{
    GetLibrary().Acknowledge(GetLanguageText(key) + u"\n\n" + GetLanguageText(u"METHOD_END_NOTE"));
}

void CMuxMethod::AbortWith(std::u16string_view key)
{
    Delay(2, key);
    MethodAbort();
}

Text CMethod_reset_method::Execute(const Text&, IMethod*)
{
    Begin(HartCommand::ResetDevice);
    for (int poll = 0; poll < 60; ++poll) {
        WaitForRestart();
        if (!HasEnded(Poll(), c_restarting) || !PassesCommandsOn()) continue;
        Finish(u"reset_method_3");
        return {};
    }
    Finish(u"reset_method_2");
    return {};
}

void CMethod_reset_method::WaitForRestart()
try {
    Delay(5, u"reset_method_1");
} catch (const cancel_exception&) {
    m_isUnfinished = true;
    throw;
}

// It may have forgotten to. If it is busy or disturbed, it is asked again after the next poll. A refusal is an answer.
bool CMethod_reset_method::PassesCommandsOn()
try {
    m_masks.SetMask(CHARTBuiltInMasks::AbortOnResponseCode, HartResponse::Busy); // A bit of all such answers.
    PassCommandsOn();
    return true;
} catch (const CBuiltInAbortException&) {
    return false;
}

Text CMethod_write_mux_mode::Execute(const Text&, IMethod*)
{
    PassCommandsOn();
    return {};
}

Text CMethod_self_test_method::Execute(const Text&, IMethod*)
{
    Begin(HartCommand::SelfTest);
    for (int poll = 0; poll < 5; ++poll) {
        Delay(2, u"self_test_method_1");
        const AdditionalStatus status = Poll();
        if (!HasEnded(status, c_testing)) continue;
        Finish(status.data[1] & c_testResults[0]   ? u"self_test_method_3"
               : status.data[1] & c_testResults[1] ? u"self_test_method_4"
                                                   : u"self_test_method_5");
        return {};
    }
    Finish(u"self_test_method_2");
    return {};
}

// Users know a loop by its channel, counted from 1. The request carries the number of the loop, counted from 0, in its
// first byte and 0 in the second one.
Text CMethod_rebuild_loop::Execute(const Text&, IMethod*)
{
    const std::int32_t request = (AskForChannel() - 1) * 256;
    if (!GetLibrary().ValueAssignInteger(MuxTables::ParameterId(u"rebuild_loop_request_data"), request))
        AbortWith(u"rebuild_loop_4");
    m_masks.SetAllBitsInMask17();
    EndIfRefused(HartCommand::RebuildLoop, GetLibrary().Send({.command = HartCommand::RebuildLoop}), u"rebuild_loop_5");

    for (int poll = 0; poll < 50; ++poll) {
        Delay(2, u"rebuild_loop_6");
        const AdditionalStatus status = Poll();
        if (IsStillSearching(status)) continue;
        EndIfRefused(HartCommand::ReadAdditionalStatus, status.status, u"rebuild_loop_7");
        Finish(u"rebuild_loop_9");
        return {};
    }
    Finish(u"rebuild_loop_8");
    return {};
}

std::int32_t CMethod_rebuild_loop::AskForChannel()
{
    constexpr std::u16string_view name = u"loopnum";
    CNumericParameter& channel =
        *CParameterFactory(GetLocalVariables(), nullptr).CreateNumericParameter(2, Text(name), ValueType::EInt16);
    channel.GetValueWrapper().SetInt16(1);
    for (;;) {
        const bool isTaken = GetLibrary().GetLocalVarValue(GetLanguageText(u"rebuild_loop_1"), {}, name);
        const std::int32_t number = channel.GetValueWrapper().GetInt32();
        if (isTaken && number >= 1 && number <= 255) return number;
        Acknowledge(u"rebuild_loop_3");
    }
}

void CMethod_rebuild_loop::EndIfRefused(std::uint32_t command, const HARTStatus& status, std::u16string_view key)
{
    if (status.commStatus == HartResponse::Success) return;
    GetLibrary().DisplayResponseStatus(command, status.commStatus);
    AbortWith(key);
}
