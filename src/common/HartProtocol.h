// Constants of the HART protocol: command numbers, response codes, and the bits of the device status byte.
#pragma once

#include <cstdint>

namespace HartCommand {
enum : std::uint8_t
{
    // Universal commands, supported by every HART device.
    ReadIdentity = 0,
    ReadMeasurements = 3, // The loop current and up to four process variables.
    WritePollingAddress = 6,
    ReadIdentityByTag = 11,
    ReadMessage = 12,
    ReadTagDescriptorDate = 13,
    WriteMessage = 17,
    WriteTagDescriptorDate = 18,
    ReadLongTag = 20,
    WriteLongTag = 22,

    // Common practice commands, supported by many devices.
    ResetConfigurationChanged = 38,
    SelfTest = 41,
    ResetDevice = 42,
    ReadAdditionalStatus = 48,
    WriteResponsePreambles = 59,
    FlushDelayedResponses = 106,

    // Multiplexer-specific commands.
    ReadMuxConfiguration = 128, // The multiplexer's capabilities, settings and instrument counts.
    ReadLoopStatus = 129,
    ReadInstrumentList = 130,
    ReadInstrumentStaticData = 131, // An instrument's loop number and polling address.
    WriteInstrumentStaticData = 132,
    RemoveInstruments = 133,
    ReadScanList = 134, // The instruments that the multiplexer polls.
    ReadInstrumentDynamicData = 135,
    ReadInstrumentScanStatus = 136, // Whether the multiplexer polls the instrument periodically.
    WriteInstrumentScanStatus = 137,
    ReadCumulativeStatus = 138, // All response codes and status bits received since the last ResetCumulativeStatus.
    ResetCumulativeStatus = 139,
    ReadCommunicationCounts = 140, // Communication statistics for each instrument.
    ResetCommunicationCounts = 141,
    ReadFrameCounts = 142, // The number of requests, responses and burst messages on the line.
    ResetFrameCounts = 143,
    ReadRetryCounts = 144,
    WriteRetryCounts = 145,
    ReadScanCommand = 146, // The HART command used to poll the instruments.
    WriteScanCommand = 147,
    ReadScanMode = 148,
    WriteScanMode = 149,
    ReadMasterType = 150, // The multiplexer's role on the HART line: primary or secondary master.
    WriteMasterType = 151,
    ReadSearchAlgorithm = 152, // Whether to search for one instrument at address 0, one at any address, or all.
    WriteSearchAlgorithm = 153,
    SearchLoopForInstruments = 154, // Starts a new search for the instruments on a loop.
    CopyInstrumentResponse = 155,
    ReadModules = 242, // The modules installed in the multiplexer.
    ReadEventLog = 243,
    ReadFirmware = 245,
    ReadMuxMode = 246,
    WriteMuxMode = 247, // The multiplexer forwards commands to its instruments only in mode 1 (AMS mode).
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
    UnknownCommand = 64,
};

// Returns true if the device is still busy and the command must be sent again.
constexpr bool RequiresRetry(std::uint8_t code) { return code >= Busy && code <= DelayedResponseRunning; }
} // namespace HartResponse

namespace HartDeviceStatus {
enum : std::uint8_t
{
    PrimaryVariableOutOfLimits = 0x01,
    OtherVariableOutOfLimits = 0x02,
    LoopCurrentSaturated = 0x04,
    LoopCurrentFixed = 0x08,
    MoreStatusAvailable = 0x10, // Use command 48 to read the additional status.
    ColdStart = 0x20,
    ConfigurationChanged = 0x40,
    Malfunction = 0x80,
};
} // namespace HartDeviceStatus
