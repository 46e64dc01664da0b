// What the multiplexer can be made to do: it is restarted, tests itself, has the instrument list of a loop rebuilt, or
// is switched into the mode in which it passes commands on.
#pragma once

#include "DeviceModel/methods/HARTMethodBase.h"

#include <utility>

// Sends a command, and then looks at the additional status until the multiplexer has done what it was told.
class CMuxMethod : public CHARTMethodBase
{
public:
    using CHARTMethodBase::CHARTMethodBase;

protected:
    void Begin(std::uint32_t command); // From its answer on, the method ends on every response code.
    AdditionalStatus Poll();           // Empty if nobody answers. Ends the method if another device does.
    void PassCommandsOn();             // The multiplexer does so from here on.

    // The texts have these keys.
    void Delay(std::uint32_t seconds, std::u16string_view key);
    void Acknowledge(std::u16string_view key);
    void Finish(std::u16string_view key); // The last page: it tells what it holds up.
    [[noreturn]] void AbortWith(std::u16string_view key);
};

class CMethod_reset_method final : public CMuxMethod
{
public:
    using CMuxMethod::CMuxMethod;
    Text Execute(const Text& argument, IMethod* caller) override;

    // Whether the last run was cancelled while the multiplexer restarted. Then somebody else has to wait for the end of
    // that. For the thread that runs the method; the question is answered once.
    bool TakeUnfinished() { return std::exchange(m_isUnfinished, false); }

private:
    void WaitForRestart();
    bool PassesCommandsOn();

    bool m_isUnfinished = false;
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
    void EndIfRefused(std::uint32_t command, const HARTStatus& status, std::u16string_view key);
};
