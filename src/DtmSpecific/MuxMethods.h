// The device methods of the multiplexer.
#pragma once

#include "DeviceModel/methods/HARTMethodBase.h"

#include <utility>

// Base class for device methods, which are procedures with several steps, such as restarting or testing the
// multiplexer.
class CMuxMethod : public CHARTMethodBase
{
public:
    using CHARTMethodBase::CHARTMethodBase;

protected:
    // Starts a long-running operation, such as the self-test.
    void SendStartCommand(std::uint32_t command);

    // Returns an empty status if the multiplexer does not respond.
    AdditionalDeviceStatus PollAdditionalStatus();

    void SwitchToAMSMode(); // In AMS mode, the multiplexer forwards commands to the instruments.

    void WaitWithMessage(std::uint32_t seconds, std::u16string_view textKey);
    void ShowMessage(std::u16string_view textKey); // Waits until the user clicks OK.

    // Shows the result and waits until the user clicks OK. A note on the page says that the instruments cannot be used
    // while the page is open.
    void ShowResultPage(std::u16string_view textKey);

    [[noreturn]] void AbortWithMessage(std::u16string_view textKey);
};

class CMethod_reset_method final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;

    // Returns true if the user cancelled this device method while the multiplexer was restarting. The restart may still
    // be in progress.
    bool TestAndClearUnfinishedRestart() { return std::exchange(m_hasUnfinishedRestart, false); }

private:
    void WaitBeforePoll();
    bool TrySwitchToAMSMode();

    bool m_hasUnfinishedRestart = false; // Used only on the thread that runs the device method, so it needs no lock.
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
