// Constants of the HART protocol: command numbers, response codes, and the bits of the device status byte.
#pragma once

#include <cstdint>

namespace HartCommand {
enum : std::uint8_t
{
    // Universal commands, which every HART device supports.
    ReadIdentity = 0,
    ReadMeasurements = 3, // Reads the loop current and up to four process variables.
    WritePollingAddress = 6,
    ReadIdentityByTag = 11,
    ReadMessage = 12,
    ReadTagDescriptorDate = 13,
    WriteMessage = 17,
    WriteTagDescriptorDate = 18,
    ReadLongTag = 20,
    WriteLongTag = 22,

    // Common practice commands, which many devices support.
    ResetConfigurationChanged = 38,
    SelfTest = 41,
    ResetDevice = 42,
    ReadAdditionalStatus = 48,
    WriteResponsePreambles = 59,
    FlushDelayedResponses = 106,

    // Commands that only the multiplexer supports.
    ReadMuxConfiguration = 128, // Reads the capabilities, the instrument counts and the settings.
    ReadLoopStatus = 129,
    ReadInstrumentList = 130,
    ReadInstrumentStaticData = 131, // Reads the loop and the polling address of an instrument.
    WriteInstrumentStaticData = 132,
    RemoveInstruments = 133,
    ReadScanList = 134, // Reads which instruments the multiplexer polls.
    ReadInstrumentDynamicData = 135,
    ReadInstrumentScanStatus = 136,
    WriteInstrumentScanStatus = 137,
    ReadCumulativeStatus = 138, // Reads the response codes and status bits since the last reset.
    ResetCumulativeStatus = 139,
    ReadInstrumentCounts = 140,
    ResetInstrumentCounts = 141,
    ReadFrameCounts = 142, // Reads how many requests, responses and burst messages were on the line.
    ResetFrameCounts = 143,
    ReadRetryCounts = 144,
    WriteRetryCounts = 145,
    ReadScanCommand = 146, // Reads which HART command the multiplexer uses to poll the instruments.
    WriteScanCommand = 147,
    ReadScanMode = 148,
    WriteScanMode = 149,
    ReadMasterType = 150, // Reads whether the multiplexer is the primary or the secondary HART master.
    WriteMasterType = 151,
    ReadSearchAlgorithm = 152,
    WriteSearchAlgorithm = 153,
    RebuildLoop = 154, // Searches a loop for instruments again.
    CopyCommandReply = 155,
    ReadModules = 242, // Reads which modules are installed in the multiplexer.
    ReadEventLog = 243,
    ReadFirmware = 245,
    ReadMuxMode = 246,
    WriteMuxMode = 247, // Mode 1, the AMS mode, makes the multiplexer forward commands to the instruments.
};
} // namespace HartCommand

namespace HartResponse {
enum : std::uint8_t
{
    Success = 0,
    Busy = 32,
    DelayedResponseInitiated = 33,
    DelayedResponseRunning = 34,
    DelayedResponseDead = 35,
    DelayedResponseConflict = 36,
    UnknownCommand = 64, // The device does not support the command.
};

// Returns true if the device is busy or has not finished the command yet. Send the command again in this case.
constexpr bool RequiresRetry(std::uint8_t code) { return code >= Busy && code <= DelayedResponseRunning; }
} // namespace HartResponse

namespace HartDeviceStatus {
enum : std::uint8_t
{
    PrimaryVariableOutOfLimits = 0x01,
    OtherVariableOutOfLimits = 0x02,
    LoopCurrentSaturated = 0x04,
    LoopCurrentFixed = 0x08,
    MoreStatusAvailable = 0x10, // Command 48 reads the additional status.
    ColdStart = 0x20,
    ConfigurationChanged = 0x40,
    Malfunction = 0x80,
};
} // namespace HartDeviceStatus
