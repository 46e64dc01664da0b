// The methods of the multiplexer: restart, self-test, rebuilding the instrument list of a loop, and switching to AMS
// mode, in which the multiplexer forwards commands to the instruments.
#pragma once

#include "DeviceModel/methods/HARTMethodBase.h"

#include <utility>

// The base class of the multiplexer's methods. Most of them send a command, and then poll the additional status until
// the multiplexer has executed the command.
class CMuxMethod : public CHARTMethodBase
{
public:
    using CHARTMethodBase::CHARTMethodBase;

protected:
    // Sends the command that starts the operation. After this call, any error code in a response aborts the method,
    // except in PollStatus.
    void SendStartCommand(std::uint32_t command);

    // Reads the additional status. Returns an empty status if the multiplexer does not respond. Aborts the method if a
    // different device responds.
    AdditionalStatus PollStatus();

    void SwitchToAMSMode();

    // `key` is a key in the language file.
    void Delay(std::uint32_t seconds, std::u16string_view key);
    void Acknowledge(std::u16string_view key);

    // Shows the last page and asks the user to close it, because all instruments have to wait until the method ends.
    void ShowLastPage(std::u16string_view key);

    [[noreturn]] void AbortWithMessage(std::u16string_view key);
};

class CMethod_reset_method final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;

    // Returns true if the last run was cancelled while the multiplexer was restarting. The caller must then ensure that
    // the next command waits for the end of the restart. Returns true only once for each run. Must be called on the
    // thread that runs the method.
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
    void AbortIfRejected(std::uint32_t command, const HARTStatus& status, std::u16string_view key);
};
