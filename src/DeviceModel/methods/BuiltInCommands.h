// The commands that a method sends. The masks of the method decide what follows from each answer: the command has done
// its work, it is sent again after a short pause, or the method ends, by a CBuiltInAbortException.
#pragma once

#include "DeviceModel/commands/CommandIdentifier.h"
#include "framework/communication/HARTStatus.h"
#include "platform/Text.h"

#include <array>
#include <cstddef>

class CHARTBuiltInMasks;
class CHARTMethodEnvironment;

class CHARTBuiltInComBase
{
public:
    CHARTBuiltInComBase(const CHARTMethodEnvironment& environment, const CHARTBuiltInMasks& masks)
        : m_environment(environment),
          m_masks(masks)
    {
    }

    void Execute();

protected:
    ~CHARTBuiltInComBase() = default;

    virtual bool ExecuteOnce() = 0; // False if the device has to be asked again.

    void CheckAbortMasks(const HARTStatus& status) const;
    bool HitsRetryMasks(const HARTStatus& status) const;
    bool ReadAdditionalStatus(HARTStatus& status, Text& data) const; // False as ExecuteOnce.

    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};

// A command, and the additional status if the device has one.
class CBuiltInSend final : public CHARTBuiltInComBase
{
public:
    CBuiltInSend(const CHARTMethodEnvironment& environment, const CHARTBuiltInMasks& masks, CCommandIdentifier command)
        : CHARTBuiltInComBase(environment, masks),
          m_command(std::move(command))
    {
    }

    const HARTStatus& GetStatus() const { return m_status; } // Of the last exchange.

private:
    bool ExecuteOnce() override;

    const CCommandIdentifier m_command;
    HARTStatus m_status;
};

struct AdditionalStatus
{
    HARTStatus status{};
    std::array<std::uint8_t, 25> data{}; // Missing bytes are 0.
    std::size_t length = 0;              // Of what the device has sent.
};

// The additional status of the device, if that is of the expected kind.
class CBuiltInGetMoreStatus final : public CHARTBuiltInComBase
{
public:
    using CHARTBuiltInComBase::CHARTBuiltInComBase;

    const AdditionalStatus& GetStatus() const { return m_status; }

private:
    bool ExecuteOnce() override;

    AdditionalStatus m_status;
};
