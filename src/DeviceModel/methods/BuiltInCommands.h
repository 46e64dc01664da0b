// Classes that send the commands of a method. After each response, the method's masks decide whether the command is
// complete, whether it is sent again after a short pause, or whether a CBuiltInAbortException ends the method.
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

    virtual bool ExecuteOnce() = 0; // Returns false if the command must be sent again.

    void CheckAbortMasks(const HARTStatus& status) const;
    bool MatchesRetryMask(const HARTStatus& status) const;
    bool ReadAdditionalStatus(HARTStatus& status, Text& data) const; // Returns false if a retry is needed.

    const CHARTMethodEnvironment& m_environment;
    const CHARTBuiltInMasks& m_masks;
};

// Sends a command. If the device reports that more status is available, also reads the additional status.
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
    std::array<std::uint8_t, 25> data{}; // Bytes that the device has not sent are 0.
    std::size_t length = 0;              // The number of bytes that the device has sent, at most 25.
};

// Reads the additional status of the device. If no device of the expected type is connected, Execute() throws
// CBuiltInAbortException with the reason WrongDevice.
class CBuiltInGetMoreStatus final : public CHARTBuiltInComBase
{
public:
    using CHARTBuiltInComBase::CHARTBuiltInComBase;

    const AdditionalStatus& GetStatus() const { return m_status; }

private:
    bool ExecuteOnce() override;

    AdditionalStatus m_status;
};
