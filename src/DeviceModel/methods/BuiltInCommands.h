// Sends HART commands for device methods. CHARTBuiltInMasks defines which errors cause a retry or an abort.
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

    virtual bool TryExecute() = 0; // Sends the command. Returns false if Execute() must try again.

    void CheckAbortMasks(const HARTStatus& status) const;
    bool MatchesRetryMask(const HARTStatus& status) const;

    // Reads the additional device status with command 48. Returns false if the status requires a retry (see
    // CHARTBuiltInMasks).
    bool TryReadAdditionalStatus(HARTStatus& status, Text& hexData) const;

    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};

// Sends a command to the device. Also reads and checks the additional status, if the device reports any.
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

// Reads the additional status of the device. Execute() throws CBuiltInAbortException if no device responds, or if the
// connected device has the wrong type.
class CBuiltInGetMoreStatus final : public CHARTBuiltInComBase
{
public:
    using CHARTBuiltInComBase::CHARTBuiltInComBase;

    const AdditionalDeviceStatus& GetStatus() const { return m_status; }

private:
    bool TryExecute() override;

    AdditionalDeviceStatus m_status;
};
