// Sends HART commands for a device method. If the device reports an error, CHARTBuiltInMasks decides whether to send
// the command again or to end the device method.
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

    void Execute(); // Throws CBuiltInAbortException if the device method cannot continue.

protected:
    ~CHARTBuiltInComBase() = default;

    virtual bool TryExecute() = 0; // Sends the command. If this returns false, Execute() calls it again.

    void CheckAbortMasks(const HARTStatus& status) const;
    bool MatchesRetryMask(const HARTStatus& status) const;

    // Reads the additional status of the device with command 48. Returns false if TryExecute() must be repeated because
    // of this status.
    bool TryReadAdditionalStatus(HARTStatus& status, Text& hexData) const;

    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};

// Sends a command to the device. If the response says that additional status is available, also reads the additional
// status with command 48 and checks it.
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
    bool TryExecute() override;

    const CCommandIdentifier m_command;
    HARTStatus m_status;
};

struct AdditionalDeviceStatus
{
    HARTStatus responseStatus{};
    std::array<std::uint8_t, 25> data{}; // Unused bytes are 0.
    std::size_t length = 0;              // The number of bytes received.
};

// Reads the additional status of the device. If no device or the wrong type of device is connected, Execute() throws
// CBuiltInAbortException with the reason WrongDevice.
class CBuiltInGetMoreStatus final : public CHARTBuiltInComBase
{
public:
    using CHARTBuiltInComBase::CHARTBuiltInComBase;

    const AdditionalDeviceStatus& GetStatus() const { return m_status; }

private:
    bool TryExecute() override;

    AdditionalDeviceStatus m_status;
};
