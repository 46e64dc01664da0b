// These classes send HART commands for a device method. Each status byte in the response is compared with the method's
// masks. If it matches a retry mask, the command is sent again after a short pause. If it matches an abort mask,
// Execute() throws CBuiltInAbortException, which ends the method.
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

    virtual bool ExecuteOnce() = 0; // Sends the command. Returns false if it must be sent again.

    void CheckAbortMasks(const HARTStatus& status) const;
    bool MatchesRetryMask(const HARTStatus& status) const;
    bool ReadAdditionalStatus(HARTStatus& status, Text& data) const; // Returns false if the status must be read again.

    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};

// Sends a command to the device. If the response says that more status is available, also reads the additional status.
class CBuiltInSend final : public CHARTBuiltInComBase
{
public:
    CBuiltInSend(const CHARTMethodEnvironment& environment, const CHARTBuiltInMasks& masks, CCommandIdentifier command)
        : CHARTBuiltInComBase(environment, masks),
          m_command(std::move(command))
    {
    }

    const HARTStatus& GetStatus() const { return m_status; } // The status of the last response to the command.

private:
    bool ExecuteOnce() override;

    const CCommandIdentifier m_command;
    HARTStatus m_status;
};

struct AdditionalStatus
{
    HARTStatus status{};
    std::array<std::uint8_t, 25> data{}; // The unused bytes after the first `length` bytes are 0.
    std::size_t length = 0;              // The number of bytes that the device has sent, at most 25.
};

// Reads the additional status of the device. Execute() first checks the type of the connected device. If the type is
// wrong or no device is connected, it throws CBuiltInAbortException with the reason WrongDevice.
class CBuiltInGetMoreStatus final : public CHARTBuiltInComBase
{
public:
    using CHARTBuiltInComBase::CHARTBuiltInComBase;

    const AdditionalStatus& GetStatus() const { return m_status; }

private:
    bool ExecuteOnce() override;

    AdditionalStatus m_status;
};
