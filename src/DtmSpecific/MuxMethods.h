// The device methods of the multiplexer: restart, self-test, rebuilding the instrument list of a loop, and switching to
// AMS mode, in which the multiplexer forwards commands to the instruments.
#pragma once

#include "DeviceModel/methods/HARTMethodBase.h"

#include <utility>

// The base class of the multiplexer's device methods. Most of them start a long operation, and then poll the
// multiplexer's additional status until the operation is done.
class CMuxMethod : public CHARTMethodBase
{
public:
    using CHARTMethodBase::CHARTMethodBase;

protected:
    // Sends the command that starts the operation. If a later command returns an error code, the method ends. Only
    // PollAdditionalStatus() ignores error codes.
    void SendStartCommand(std::uint32_t command);

    // Reads the multiplexer's additional status. Returns an empty status if the multiplexer does not respond. Ends the
    // method if a different device responds.
    AdditionalDeviceStatus PollAdditionalStatus();

    void SwitchToAMSMode();

    void WaitWithMessage(std::uint32_t seconds, std::u16string_view textKey); // Shows the message with a countdown.
    void ShowMessage(std::u16string_view textKey); // Shows the message until the user clicks OK.

    // Shows the result of the method until the user clicks OK. The page also says that no instrument can communicate
    // until then.
    void ShowResultPage(std::u16string_view textKey);

    [[noreturn]] void AbortWithMessage(std::u16string_view textKey);
};

class CMethod_reset_method final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;

    // Returns true if the user cancelled the method while the multiplexer was restarting, and clears this flag. The
    // caller must then make the next command wait until the restart is complete.
    //
    // Must be called on the thread that runs the method.
    bool TestAndClearUnfinishedRestart() { return std::exchange(m_hasUnfinishedRestart, false); }

private:
    void WaitBeforePoll();
    bool TrySwitchToAMSMode();

    bool m_hasUnfinishedRestart = false;
};

class CMethod_write_mux_mode final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;
};

class CMethod_self_test_method final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;
};

class CMethod_rebuild_loop final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;

private:
    std::int32_t AskForChannel();
    void AbortIfRejected(std::uint32_t command, const HARTStatus& status, std::u16string_view errorTextKey);
};
