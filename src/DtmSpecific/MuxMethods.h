// The device methods of the multiplexer. The user can restart the multiplexer, run its self-test, rebuild the
// instrument list of a loop, and switch to AMS mode, in which the multiplexer forwards commands to the instruments.
#pragma once

#include "DeviceModel/methods/HARTMethodBase.h"

#include <utility>

// The base class of the multiplexer's device methods. Most of them send a command that starts a long operation, and
// then poll the multiplexer's additional status until the operation has finished.
class CMuxMethod : public CHARTMethodBase
{
public:
    using CHARTMethodBase::CHARTMethodBase;

protected:
    // Sends the command that starts the operation. After this call, the method ends if the response to any further
    // command contains an error code. Only PollAdditionalStatus() ignores error codes.
    void SendStartCommand(std::uint32_t command);

    // Reads the multiplexer's additional status. Returns an empty status if the multiplexer does not respond. Ends the
    // method if a different device responds.
    AdditionalStatus PollAdditionalStatus();

    void SwitchToAMSMode();

    // Show a message to the user. `textKey` is the language key of the message.
    void Delay(std::uint32_t seconds, std::u16string_view textKey);
    void Acknowledge(std::u16string_view textKey);

    // Shows the result of the method, and waits until the user closes the page. Also reminds the user that no
    // instrument can be reached while the page is open.
    void ShowLastPage(std::u16string_view textKey);

    [[noreturn]] void AbortWithMessage(std::u16string_view textKey);
};

class CMethod_reset_method final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;

    // Returns true if the user cancelled the last run while the multiplexer was restarting. The caller must then make
    // sure that the next command waits until the multiplexer has restarted.
    //
    // Also clears this flag, so a second call returns false. Must be called on the thread that runs the method.
    bool TakeUnfinishedRestart() { return std::exchange(m_hasUnfinishedRestart, false); }

private:
    void WaitForRestart();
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
    void AbortIfRejected(std::uint32_t command, const HARTStatus& status, std::u16string_view textKey);
};
