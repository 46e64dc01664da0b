#include "DtmSpecific/CommandInitializer.h"

#include "DeviceModel/commands/CommandAssembler.h"
#include "DeviceModel/commands/CommandSelector.h"
#include "DeviceModel/commands/HARTCommand.h"
#include "DtmSpecific/ParameterTable.h"
#include "common/HartProtocol.h"
#include "framework/base/BaseException.h"
#include "platform/Format.h"

namespace {

// An item in a request or response: either a parameter or a byte with a fixed value.
struct Item
{
    consteval Item(const char16_t* name, std::uint8_t bits = 0) : parameter(MuxTables::ParameterId(name)), mask(bits) {}
    consteval Item(std::uint8_t byte) : fixedByte(byte) {}

    std::uint32_t parameter = 0;
    // The bits of a byte that contain the parameter, or 0 if the parameter uses whole bytes.
    std::uint8_t mask = 0;
    std::optional<std::uint8_t> fixedByte;
};
using Items = std::initializer_list<Item>;

struct ResponseCode
{
    std::uint8_t code;
    ResponseCodeType type;
    // The key of the text that explains the response code. If null, the key is "CMD_<command>_<response code>_Descr".
    const char16_t* textKey = nullptr;
};

using Purpose = std::optional<CommandPurpose>;
constexpr Purpose c_reads = CommandPurpose::Read;
constexpr Purpose c_writes = CommandPurpose::Write;
constexpr Purpose c_onDemand = std::nullopt; // The command is sent only if the caller specifies its number.

struct Command
{
    std::uint8_t number;
    Purpose purpose;
    Items request;
    Items response;
    std::span<const ResponseCode> responseCodes;
};

using enum ResponseCodeType;
using namespace HartCommand;

// clang-format off
constexpr ResponseCode c_success     = { 0, Success,            u"no_command_specific_errors"};
constexpr ResponseCode c_tooShort    = { 5, MiscellaneousError, u"too_few_data_bytes_recieved"};
constexpr ResponseCode c_deviceError = { 6, MiscellaneousError, u"xmtr_specific_command_error"};
constexpr ResponseCode c_protected   = { 7, ModeError,          u"in_write_protect_mode"};
constexpr ResponseCode c_restricted  = {16, ModeError,          u"access_restricted"};
constexpr ResponseCode c_busy        = {32, ModeError,          u"busy"};

// Multiplexer commands
constexpr ResponseCode c_firmwareCodes[] = {c_success};
constexpr ResponseCode c_readCodes[]     = {c_success, {16, ModeError}, {32, ModeError}};
constexpr ResponseCode c_indexCodes[]    = {c_success, {5, DataEntryError}, {16, ModeError}, {32, ModeError}};
constexpr ResponseCode c_choiceCodes[]   = {c_success, {2, DataEntryError}, {5, DataEntryError}, {16, ModeError}, {32, ModeError}};
constexpr ResponseCode c_loopCodes[]     = {c_success, {3, DataEntryError}, {5, DataEntryError}, {16, ModeError}, {32, ModeError}};
constexpr ResponseCode c_listCodes[]     = {c_success, {5, DataEntryError}, {16, ModeError}, {17, DataEntryError}, {32, ModeError}};
constexpr ResponseCode c_retryCodes[]    = {c_success, {5, DataEntryError}, {9, DataEntryError}, {11, DataEntryError}, {16, ModeError}, {32, ModeError}};

// Standard HART commands
constexpr ResponseCode c_commonCodes[]       = {c_success, c_deviceError, c_restricted};
constexpr ResponseCode c_commonTagCodes[]    = {c_success, c_tooShort, c_deviceError, c_restricted};
constexpr ResponseCode c_commonWriteCodes[]  = {c_success, c_tooShort, c_deviceError, c_protected, c_restricted};
constexpr ResponseCode c_commonResetCodes[]  = {c_success, c_deviceError, c_protected, c_restricted};
constexpr ResponseCode c_statusCodes[]       = {c_success, c_deviceError, {8, Warning, u"update_in_progress"}, c_restricted};
constexpr ResponseCode c_flushCodes[]        = {c_success, {8, Warning, u"all_but_running_flushed"}, c_restricted, c_busy};
constexpr ResponseCode c_preambleCodes[]     = {
    c_success,
    {3, DataEntryError, u"passed_parameter_too_large"},
    {4, DataEntryError, u"passed_parameter_too_small"},
    {5, DataEntryError, u"too_few_data_bytes_recieved"},
    c_deviceError,
    c_protected,
    c_restricted,
    c_busy,
};
constexpr ResponseCode c_readLongTagCodes[]  = {
    c_success,
    {16, ModeError, u"command_response_code_16_desc"},
    {32, ModeError, u"command_response_code_32_desc"},
};
constexpr ResponseCode c_writeLongTagCodes[] = {
    c_success,
    { 5, DataEntryError,     u"command_response_code_5_desc"},
    { 6, MiscellaneousError, u"command_response_code_6_desc"},
    { 7, ModeError,          u"command_response_code_7_desc"},
    {16, ModeError,          u"command_response_code_16_desc"},
    {32, ModeError,          u"command_response_code_32_desc"},
    {33, ModeError,          u"command_response_code_33_desc"},
    {34, ModeError,          u"command_response_code_34_desc"},
    {35, ModeError,          u"command_response_code_35_desc"},
    {36, ModeError,          u"command_response_code_36_desc"},
};

constexpr Items c_configuration = {
    u"max_delayed_responses_primary_host", u"max_delayed_responses_secondary_host",
    u"num_delayed_responses_used_primary_host", u"num_delayed_responses_used_secondary_host",
    u"phsical_signaling_on_loops", u"max_instruments_connected", u"max_instruments_data_store",
    u"num_instruments_on_instrument_list", u"num_instruments_on_scan_list", u"gender", u"searchalgorithm",
    u"scancommand", u"scanmode", u"busyretrycount", u"commretrycount",
};
constexpr Items c_identity = {
    254, u"manufacturer_id", u"device_type", u"request_preambles", u"universal_revision", u"transmitter_revision",
    u"software_revision", {u"hardware_revision", 0xF8}, {u"physical_signaling_code", 0x07}, u"device_flags", u"device_id",
};
constexpr Items c_frameCounts = {u"stx_self", u"ack_self", u"burst_self", u"stx_other", u"ack_other", u"burst_other"};
constexpr Items c_additionalStatus = {
    u"xmtr_specific_status_0", u"xmtr_specific_status_1", u"xmtr_specific_status_2", u"xmtr_specific_status_3",
    u"xmtr_specific_status_4", u"switch_inputs", u"extended_device_status", u"device_operating_mode",
    u"standardized_status_0", u"standardized_status_1", u"analog_channel_saturated", u"standardized_status_2",
    u"standardized_status_3", u"analog_channel_fixed", u"loop_alarm_flag_1", u"loop_alarm_flag_2",
    u"loop_alarm_flag_3", u"loop_alarm_flag_4",
};

// Don't sort this table: if several commands read the same parameter, the device model uses the first one.
constexpr Command c_commands[] = {
    {ReadMuxConfiguration,      c_reads,    {},                                       c_configuration,                           c_readCodes},
    {ReadLoopStatus,            c_reads,    {u"loop"},                                {u"read_loop_status_data"},                c_loopCodes},
    {ReadInstrumentList,        c_reads,    {u"index"},                               {u"read_instrument_list_data"},            c_indexCodes},
    {ReadInstrumentStaticData,  c_reads,    {u"read_inst_static_data_request"},       {u"read_inst_static_data_response"},       c_listCodes},
    {WriteInstrumentStaticData, c_writes,   {u"write_inst_static_data_request"},      {u"write_inst_data_response"},             c_listCodes},
    {RemoveInstruments,         c_onDemand, {u"remove_insts_from_inst_list_request"}, {u"remove_insts_from_inst_list_response"}, c_listCodes},
    {ReadScanList,              c_reads,    {u"index"},                               {u"read_scan_list_from_index_response"},   c_indexCodes},
    {ReadInstrumentDynamicData, c_reads,    {u"read_inst_dynamic_data_request"},      {u"read_inst_dynamic_data_response"},      c_listCodes},
    {ReadInstrumentScanStatus,  c_reads,    {u"read_inst_scan_status_request"},       {u"read_inst_scan_status_response"},       c_listCodes},
    {WriteInstrumentScanStatus, c_writes,   {u"write_inst_scan_status_request"},      {u"write_inst_scan_status_response"},      c_listCodes},
    {ReadCumulativeStatus,      c_reads,    {u"read_inst_cum_resp_request"},          {u"read_inst_cum_resp_response"},          c_listCodes},
    {ResetCumulativeStatus,     c_onDemand, {u"reset_inst_cum_resp_request"},         {u"reset_inst_cum_resp_response"},         c_listCodes},
    {ReadCommunicationCounts,   c_reads,    {u"read_inst_counts_request"},            {u"read_inst_counts_response"},            c_listCodes},
    {ResetCommunicationCounts,  c_onDemand, {u"reset_inst_counts_request"},           {u"reset_inst_counts_response"},           c_listCodes},
    {ReadFrameCounts,           c_reads,    {},                                       c_frameCounts,                             c_readCodes},
    {ResetFrameCounts,          c_onDemand, {},                                       {},                                        c_readCodes},
    {ReadRetryCounts,           c_reads,    {},                                       {u"busyretrycount", u"commretrycount"},    c_readCodes},
    {WriteRetryCounts,          c_writes,   {u"busyretrycount", u"commretrycount"},   {u"busyretrycount", u"commretrycount"},    c_retryCodes},
    {ReadScanCommand,           c_reads,    {},                                       {u"scancommand"},                          c_readCodes},
    {WriteScanCommand,          c_writes,   {u"scancommand"},                         {u"scancommand"},                          c_choiceCodes},
    {ReadScanMode,              c_reads,    {},                                       {u"scanmode"},                             c_readCodes},
    {WriteScanMode,             c_writes,   {u"scanmode"},                            {u"scanmode"},                             c_choiceCodes},
    {ReadMasterType,            c_reads,    {},                                       {u"gender"},                               c_readCodes},
    {WriteMasterType,           c_writes,   {u"gender"},                              {u"gender"},                               c_choiceCodes},
    {ReadSearchAlgorithm,       c_reads,    {},                                       {u"searchalgorithm"},                      c_readCodes},
    {WriteSearchAlgorithm,      c_writes,   {u"searchalgorithm"},                     {u"searchalgorithm"},                      c_choiceCodes},
    {SearchLoopForInstruments,  c_onDemand, {u"rebuild_loop_request_data"},           {u"rebuild_loop_response_data"},           c_listCodes},
    {CopyInstrumentResponse,    c_onDemand, {u"copy_cmd_reply_request"},              {u"copy_cmd_reply_response"},              c_loopCodes},
    {ReadFirmware,              c_reads,    {},                                       {u"Multiplexer_Type", u"Firmware_Build"},  c_firmwareCodes},
    {ReadMuxMode,               c_reads,    {},                                       {u"mux_mode"},                             c_readCodes},
    {WriteMuxMode,              c_writes,   {u"mux_mode"},                            {u"mux_mode"},                             c_indexCodes},
    {ReadIdentity,              c_reads,    {},                                       c_identity,                                c_commonCodes},
    {ReadIdentityByTag,         c_onDemand, {u"tag"},                                 c_identity,                                c_commonTagCodes},
    {ReadMessage,               c_reads,    {},                                       {u"message"},                              c_commonCodes},
    {ReadTagDescriptorDate,     c_reads,    {},                                       {u"tag", u"descriptor", u"date"},          c_commonCodes},
    {WriteMessage,              c_writes,   {u"message"},                             {u"message"},                              c_commonWriteCodes},
    {WriteTagDescriptorDate,    c_writes,   {u"tag", u"descriptor", u"date"},         {u"tag", u"descriptor", u"date"},          c_commonWriteCodes},
    {SelfTest,                  c_onDemand, {},                                       {},                                        c_commonCodes},
    {ResetDevice,               c_onDemand, {},                                       {},                                        c_commonCodes},
    {ReadAdditionalStatus,      c_reads,    {},                                       c_additionalStatus,                        c_statusCodes},
    {ResetConfigurationChanged, c_onDemand, {},                                       {},                                        c_commonResetCodes},
    {WriteResponsePreambles,    c_writes,   {u"response_preambles"},                  {u"response_preambles"},                   c_preambleCodes},
    {FlushDelayedResponses,     c_onDemand, {},                                       {},                                        c_flushCodes},
    {ReadLongTag,               c_reads,    {},                                       {u"long_tag"},                             c_readLongTagCodes},
    {WriteLongTag,              c_writes,   {u"long_tag"},                            {u"long_tag"},                             c_writeLongTagCodes},
};
// clang-format on

} // namespace

static CHARTResponseCode MakeResponseCode(std::uint8_t command, const ResponseCode& row)
{
    return {row.code, row.type, row.textKey ? row.textKey : Format(u"CMD_%u_%u_Descr", command, row.code)};
}

static std::unique_ptr<CHARTCommand> Create(const Command& row)
{
    auto command = std::make_unique<CHARTCommand>(row.number);
    for (const Item& item : row.request)
        command->AddRequestItem(item.parameter, 0, item.mask);
    for (const Item& item : row.response) {
        if (item.fixedByte)
            command->AddFixedResponseByte(*item.fixedByte, 0);
        else
            command->AddResponseItem(item.parameter, 0, item.mask);
    }
    for (const ResponseCode& code : row.responseCodes)
        command->AddResponseCode(MakeResponseCode(row.number, code));
    return command;
}

void CCommandInitializer::Initialize()
{
    try {
        for (const Command& row : c_commands) {
            m_assembler.RegisterCommand(Create(row), row.number);
            if (!row.purpose) continue;
            for (const Item& item : row.purpose == c_reads ? row.response : row.request)
                if (!item.fixedByte) m_selector.RegisterParameterCommand(item.parameter, row.number, 0, *row.purpose);
        }
    } catch (...) {
        LogException({});
    }
}
