// The table of the multiplexer's parameters.
#pragma once

#include "DeviceModel/parameters/NumericOptions.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "DtmSpecific/HartCodeTables.h"

namespace MuxTables {

// Defines which values a parameter can have.
struct ValueConstraints
{
    constexpr ValueConstraints() = default;
    constexpr ValueConstraints(std::uint32_t textLength) : stringLength(textLength) {}
    constexpr ValueConstraints(std::uint32_t lower, std::uint32_t upper)
        : range{static_cast<double>(lower), static_cast<double>(upper)}
    {
    }
    template <std::size_t c_count>
    constexpr ValueConstraints(const EnumerationEntry (&values)[c_count]) : entries(values)
    {
    }

    std::uint32_t stringLength = 0; // In characters, or in bits for EBitString.
    CNumericRange range;
    std::span<const EnumerationEntry> entries;
};

struct ParameterOptions
{
    const char16_t* numberFormat = nullptr; // A printf format for numbers. If null, the type's default format is used.

    // The initial value of an enumeration. Default: the first entry, or 0 for a bit enumeration.
    std::optional<std::uint32_t> initialValue = {};

    bool isReadPeriodically = false; // Applies only to the online user interface.
    bool isVisible = true;
};

struct ParameterDefinition
{
    std::uint32_t id;
    const char16_t* name;
    ValueType type;
    ValueConstraints constraints;
    ParameterAccess access;
    ParameterOptions options = {};

    // The translation keys for the label and the help text. If a key is null, the parameter's name plus "_Label" or
    // "_Help" is used.
    const char16_t* labelKey = nullptr;
    const char16_t* helpKey = nullptr;
};

using enum ValueType;
using enum ParameterAccess;

inline constexpr ParameterOptions c_readPeriodically = {.isReadPeriodically = true};

// clang-format off
inline constexpr EnumerationEntry c_masterTypes[] = {
    {0, u"gender_0_EnumDescr"},
    {1, u"gender_1_EnumDescr"},
};

inline constexpr EnumerationEntry c_searchAlgorithms[] = {
    {0, u"searchalgorithm_0_EnumDescr"},
    {1, u"searchalgorithm_1_EnumDescr"},
    {2, u"searchalgorithm_2_EnumDescr"},
};

inline constexpr EnumerationEntry c_scanCommands[] = {
    {1, u"scancommand_1_EnumDescr"},
    {2, u"scancommand_2_EnumDescr"},
    {3, u"scancommand_3_EnumDescr"},
};

inline constexpr EnumerationEntry c_muxModes[] = {
    {0, u"mux_mode_0_EnumDescr"},
    {1, u"mux_mode_1_EnumDescr"},
};

inline constexpr EnumerationEntry c_scanModes[] = {
    {0, u"scanmode_0_EnumDescr"},
    {1, u"scanmode_1_EnumDescr"},
};

inline constexpr EnumerationEntry c_multiplexerTypes[] = {
    {0, u"Multiplexer_Type_0_EnumDescr"},
    {1, u"Multiplexer_Type_1_EnumDescr"},
    {2, u"Multiplexer_Type_2_EnumDescr"},
};

inline constexpr EnumerationEntry c_deviceTypes[] = {
    {239, u"KX20 Multiplexer"},
    {238, u"KX10 Multiplexer"},
    {237, u"RV90 HART Interface"},
    {236, u"KX21/22 Multiplexer"},
    {235, u"KX24 Multiplexer"},
    {253, u"special"},
    {254, u"expansion"},
};

inline constexpr EnumerationEntry c_deviceStatus0[] = {
    {  1, u"xmtr_specific_status_0_1_BitEnumDescr"},
    {  4, u"xmtr_specific_status_0_4_BitEnumDescr"},
    {  8, u"xmtr_specific_status_0_8_BitEnumDescr"},
    { 16, u"xmtr_specific_status_0_16_BitEnumDescr"},
    { 32, u"xmtr_specific_status_0_32_BitEnumDescr"},
    { 64, u"xmtr_specific_status_0_64_BitEnumDescr"},
    {128, u"xmtr_specific_status_0_128_BitEnumDescr"},
};

inline constexpr EnumerationEntry c_deviceStatus1[] = {
    { 32, u"xmtr_specific_status_1_32_BitEnumDescr"},
    { 64, u"xmtr_specific_status_1_64_BitEnumDescr"},
    {128, u"xmtr_specific_status_1_128_BitEnumDescr"},
};

inline constexpr EnumerationEntry c_deviceStatus2[] = {
    {  8, u"xmtr_specific_status_2_8_BitEnumDescr"},
    { 16, u"xmtr_specific_status_2_16_BitEnumDescr"},
    { 32, u"xmtr_specific_status_2_32_BitEnumDescr"},
    { 64, u"xmtr_specific_status_2_64_BitEnumDescr"},
};

inline constexpr EnumerationEntry c_deviceStatus4[] = {
    {  1, u"xmtr_specific_status_4_1_BitEnumDescr",   u"PV_out_of_limits"},
    {  2, u"xmtr_specific_status_4_2_BitEnumDescr",   u"Non_PV_out_of_limits"},
    {  4, u"xmtr_specific_status_4_4_BitEnumDescr",   u"PV_analog_output_saturated"},
    {  8, u"xmtr_specific_status_4_8_BitEnumDescr",   u"PV_analog_output_fixed"},
    { 16, u"xmtr_specific_status_4_16_BitEnumDescr",  u"more_status_available"},
    { 32, u"xmtr_specific_status_4_32_BitEnumDescr",  u"cold_start"},
    { 64, u"xmtr_specific_status_4_64_BitEnumDescr",  u"configuration_changed"},
    {128, u"xmtr_specific_status_4_128_BitEnumDescr", u"device_malfunction"},
};

inline constexpr EnumerationEntry c_standardizedStatus0[] = {
    {  1, u"standardized_status_0_1_BitEnumDescr",   u"Simulation_active"},
    {  2, u"standardized_status_0_2_BitEnumDescr",   u"Non_volatile_memory_defect"},
    {  4, u"standardized_status_0_4_BitEnumDescr",   u"Volatile_memory_defect"},
    {  8, u"standardized_status_0_8_BitEnumDescr",   u"Watchdog_reset_executed"},
    { 16, u"standardized_status_0_16_BitEnumDescr",  u"Voltage_conditions_out_of_range"},
    { 32, u"standardized_status_0_32_BitEnumDescr",  u"Environmental_conditions_out_of_range"},
    { 64, u"standardized_status_0_64_BitEnumDescr",  u"Electronic_defect"},
};

inline constexpr EnumerationEntry c_loopAlarms0To7[] = {
    {128, u"loop_alarm_flag_1_loop_0_BitEnumDescr"},
    { 64, u"loop_alarm_flag_1_loop_1_BitEnumDescr"},
    { 32, u"loop_alarm_flag_1_loop_2_BitEnumDescr"},
    { 16, u"loop_alarm_flag_1_loop_3_BitEnumDescr"},
    {  8, u"loop_alarm_flag_1_loop_4_BitEnumDescr"},
    {  4, u"loop_alarm_flag_1_loop_5_BitEnumDescr"},
    {  2, u"loop_alarm_flag_1_loop_6_BitEnumDescr"},
    {  1, u"loop_alarm_flag_1_loop_7_BitEnumDescr"},
};

inline constexpr EnumerationEntry c_loopAlarms8To15[] = {
    {128, u"loop_alarm_flag_2_loop_8_BitEnumDescr"},
    { 64, u"loop_alarm_flag_2_loop_9_BitEnumDescr"},
    { 32, u"loop_alarm_flag_2_loop_10_BitEnumDescr"},
    { 16, u"loop_alarm_flag_2_loop_11_BitEnumDescr"},
    {  8, u"loop_alarm_flag_2_loop_12_BitEnumDescr"},
    {  4, u"loop_alarm_flag_2_loop_13_BitEnumDescr"},
    {  2, u"loop_alarm_flag_2_loop_14_BitEnumDescr"},
    {  1, u"loop_alarm_flag_2_loop_15_BitEnumDescr"},
};

inline constexpr EnumerationEntry c_loopAlarms16To23[] = {
    {128, u"loop_alarm_flag_3_loop_16_BitEnumDescr"},
    { 64, u"loop_alarm_flag_3_loop_17_BitEnumDescr"},
    { 32, u"loop_alarm_flag_3_loop_18_BitEnumDescr"},
    { 16, u"loop_alarm_flag_3_loop_19_BitEnumDescr"},
    {  8, u"loop_alarm_flag_3_loop_20_BitEnumDescr"},
    {  4, u"loop_alarm_flag_3_loop_21_BitEnumDescr"},
    {  2, u"loop_alarm_flag_3_loop_22_BitEnumDescr"},
    {  1, u"loop_alarm_flag_3_loop_23_BitEnumDescr"},
};

inline constexpr EnumerationEntry c_loopAlarms24To31[] = {
    {128, u"loop_alarm_flag_4_loop_24_BitEnumDescr"},
    { 64, u"loop_alarm_flag_4_loop_25_BitEnumDescr"},
    { 32, u"loop_alarm_flag_4_loop_26_BitEnumDescr"},
    { 16, u"loop_alarm_flag_4_loop_27_BitEnumDescr"},
    {  8, u"loop_alarm_flag_4_loop_28_BitEnumDescr"},
    {  4, u"loop_alarm_flag_4_loop_29_BitEnumDescr"},
    {  2, u"loop_alarm_flag_4_loop_30_BitEnumDescr"},
    {  1, u"loop_alarm_flag_4_loop_31_BitEnumDescr"},
};

// To keep old data sets readable, add rows only at the end, and never change a value's size.
inline constexpr ParameterDefinition c_parameters[] = {
    // Specific to this multiplexer.
    { 4, u"dummy",                                     EAscii,     {1},                ReadAndWrite, {}, u"dummy_Label", u""},
    { 5, u"max_delayed_responses_primary_host",        EUInt8,     {0, 255},           Read},
    { 6, u"max_delayed_responses_secondary_host",      EUInt8,     {0, 255},           Read},
    { 7, u"num_delayed_responses_used_primary_host",   EUInt8,     {0, 255},           Read},
    { 8, u"num_delayed_responses_used_secondary_host", EUInt8,     {0, 255},           Read},
    { 9, u"phsical_signaling_on_loops",                EUInt8,     {0, 255},           Read},
    {10, u"max_instruments_connected",                 EUInt8,     {0, 255},           Read},
    {11, u"max_instruments_data_store",                EUInt16,    {0, 65535},         Read},
    {12, u"num_instruments_on_instrument_list",        EUInt16,    {0, 65535},         Read},
    {13, u"num_instruments_on_scan_list",              EUInt16,    {0, 65535},         Read},
    {14, u"gender",                                    EEnum8,     c_masterTypes,      ReadAndWrite},
    {15, u"searchalgorithm",                           EEnum8,     c_searchAlgorithms, ReadAndWrite},
    {16, u"scancommand",                               EEnum8,     c_scanCommands,     ReadAndWrite},
    {17, u"mux_mode",                                  EEnum8,     c_muxModes,         ReadAndWrite},
    {18, u"scanmode",                                  EEnum8,     c_scanModes,        ReadAndWrite},
    {19, u"busyretrycount",                            EUInt8,     {0, 5},             ReadAndWrite},
    {20, u"commretrycount",                            EUInt8,     {0, 5},             ReadAndWrite},
    {21, u"loop",                                      EUInt8,     {0, 255},           ReadAndWrite},
    {22, u"read_loop_status_data",                     EBitString, {88},               Read},
    {23, u"index",                                     EUInt16,    {0, 65535},         NoCommand},
    {24, u"read_instrument_list_data",                 EBitString, {1976},             Read,         c_readPeriodically},
    {25, u"rebuild_loop_request_data",                 EUInt16,    {0, 65535},         NoCommand},
    {26, u"rebuild_loop_response_data",                EBitString, {768},              Read},
    {27, u"copy_cmd_reply_response",                   EBitString, {1984},             Read},
    {28, u"copy_cmd_reply_request",                    EBitString, {2000},             NoCommand},
    {29, u"stx_self",                                  EUInt32,    {0, 4294967295},    Read,         c_readPeriodically},
    {30, u"ack_self",                                  EUInt32,    {0, 4294967295},    Read,         c_readPeriodically},
    {31, u"burst_self",                                EUInt32,    {0, 4294967295},    Read,         c_readPeriodically},
    {32, u"stx_other",                                 EUInt32,    {0, 4294967295},    Read,         c_readPeriodically},
    {33, u"ack_other",                                 EUInt32,    {0, 4294967295},    Read,         c_readPeriodically},
    {34, u"burst_other",                               EUInt32,    {0, 4294967295},    Read,         c_readPeriodically},
    {35, u"reset_inst_counts_response",                EBitString, {1792},             Read},
    {36, u"reset_inst_counts_request",                 EBitString, {1536},             NoCommand},
    {37, u"read_inst_counts_response",                 EBitString, {1920},             Read},
    {38, u"read_inst_counts_request",                  EBitString, {768},              NoCommand},
    {39, u"reset_inst_cum_resp_response",              EBitString, {1792},             Read},
    {40, u"reset_inst_cum_resp_request",               EBitString, {1536},             NoCommand},
    {41, u"read_inst_cum_resp_response",               EBitString, {1944},             Read},
    {42, u"read_inst_cum_resp_request",                EBitString, {1296},             NoCommand},
    {43, u"write_inst_scan_status_response",           EBitString, {1984},             Read},
    {44, u"write_inst_scan_status_request",            EBitString, {1736},             NoCommand},
    {45, u"read_inst_static_data_response",            EBitString, {1936},             Read,         c_readPeriodically},
    {46, u"read_inst_static_data_request",             EBitString, {1056},             NoCommand},
    {47, u"write_inst_data_response",                  EBitString, {1936},             Read},
    {48, u"write_inst_data_request",                   EBitString, {1760},             NoCommand},
    {49, u"write_inst_static_data_response",           EBitString, {1936},             Read},
    {50, u"write_inst_static_data_request",            EBitString, {1760},             NoCommand},
    {51, u"remove_insts_from_inst_list_response",      EBitString, {1792},             Read},
    {52, u"remove_insts_from_inst_list_request",       EBitString, {1536},             NoCommand},
    {53, u"read_scan_list_from_index_response",        EBitString, {1976},             Read},
    {54, u"read_inst_dynamic_data_response",           EBitString, {1576},             Read},
    {55, u"read_inst_dynamic_data_request",            EBitString, {336},              NoCommand},
    {56, u"read_inst_scan_status_response",            EBitString, {1984},             Read},
    {57, u"read_inst_scan_status_request",             EBitString, {1488},             NoCommand},
    {58, u"Multiplexer_Type",                          EEnum8,     c_multiplexerTypes, Read},
    {59, u"Firmware_Build",                            EUInt16,    {0, 65535},         Read,         {.numberFormat = u"0x%04X"}},

    // Each of these parameters holds one HART code, for example the code of a unit or a material. No command reads or
    // writes these parameters, even if they are marked ReadAndWrite. Keep them, because saved data sets contain their
    // values.
    { 60, u"unique_device_type_code",         EEnum8,    c_deviceTypeCodes,           ReadAndWrite, {}, u"", u""},
    { 61, u"rosemount_model_code",            EEnum8,    c_rosemountModels,           ReadAndWrite, {}, u"", u""},
    { 62, u"rosemount_analytical_model_code", EEnum8,    c_rosemountAnalyticalModels, ReadAndWrite, {}, u"", u""},
    { 63, u"kayray_model_code",               EEnum8,    c_kayrayModels,              ReadAndWrite, {}, u"", u""},
    { 64, u"micro_motion_model_code",         EEnum8,    c_microMotionModels,         ReadAndWrite, {}, u"", u""},
    { 65, u"units_code",                      EEnum8,    c_units,                     NoCommand,    {}, u"", u""},
    { 66, u"transfer_function_code",          EEnum8,    c_transferFunctions,         NoCommand,    {}, u"", u""},
    { 67, u"material_code",                   EEnum8,    c_materials,                 NoCommand,    {}, u"", u""},
    { 68, u"alarm_selection_code",            EEnum8,    c_alarmSelections,           NoCommand,    {}, u"", u""},
    { 69, u"write_protect_code",              EEnum8,    c_writeProtectModesWithHelp, ReadAndWrite, {}, u"", u""},
    { 70, u"company_identification_code",     EEnum8,    c_manufacturers,             ReadAndWrite, {}, u"", u""},
    { 71, u"burst_mode_control_code",         EEnum8,    c_burstModes,                ReadAndWrite, {}, u"", u""},
    { 72, u"physical_signaling_codes",        EEnum8,    c_physicalSignals,           ReadAndWrite, {}, u"", u""},
    { 73, u"flag_assignment",                 EEnum8,    c_deviceFlagsWithHelp,       ReadAndWrite, {}, u"", u""},
    { 74, u"operating_mode_code",             EEnum8,    c_operatingModes,            ReadAndWrite, {}, u"", u""},
    { 75, u"analog_output_numbers_code",      EEnum8,    c_analogOutputs,             NoCommand,    {}, u"", u""},
    { 76, u"response_code",                   EEnum8,    c_responseCodes,             NoCommand,    {}, u"", u"command_specific_response_code_help"},
    { 77, u"comm_status",                     EBitEnum8, c_communicationErrors,       ReadAndWrite, c_readPeriodically, u"", u"communications_error_summary_help"},

    // Information that every HART device provides.
    { 78, u"manufacturer_id",           EEnum8,       c_manufacturers,     Read,         {.initialValue = 64}, u"manufacturer_id", u"manufacturer_id_code_help"},
    { 79, u"device_type",               EEnum8,       c_deviceTypes,       Read,         {.initialValue = 239}, u"device_type", u"manufacturers_device_type_help"},
    { 80, u"request_preambles",         EUInt8,       {2, 20},             Read,         {}, u"number_of_request_preambles", u"number_of_request_preambles_help"},
    { 81, u"universal_revision",        EUInt8,       {0, 253},            Read,         {}, u"universal_revision", u"universal_revision_help"},
    { 82, u"transmitter_revision",      EUInt8,       {0, 253},            Read,         {}, u"transmitter_revision", u"field_device_revision_help"},
    { 83, u"software_revision",         EUInt8,       {0, 253},            Read,         {}, u"software_revision", u"field_device_software_revision_help"},
    { 84, u"hardware_revision",         EUInt8,       {0, 255},            Read,         {}, u"hardware_revision", u"hardware_revision_help"},
    { 85, u"physical_signaling_code",   EEnum8,       c_physicalSignals,   Read,         {}, u"physical_signalling_code", u"physical_signalling_code_help"},
    { 86, u"device_flags",              EBitEnum8,    c_deviceFlags,       Read,         {}, u"device_flags", u"field_device_flags_help"},
    { 87, u"device_id",                 EUInt24,      {0, 16777215},       Read,         {}, u"device_identification", u"field_device_identification_help"},
    { 88, u"message",                   EPackedAscii, {32},                ReadAndWrite, {}, u"message", u"message_help"},
    { 89, u"descriptor",                EPackedAscii, {16},                ReadAndWrite, {}, u"descriptor", u"discriptor_help"},
    { 90, u"date",                      EDate,        {},                  ReadAndWrite, {}, u"date", u"date_help"},
    { 91, u"write_protect",             EEnum8,       c_writeProtectModes, Read,         {}, u"write_protect", u"write_protect_mode_help"},
    { 92, u"private_label_distributor", EEnum8,       c_manufacturers,     Read,         {}, u"private_label_distributor", u"private_label_distributor_help"},
    { 93, u"response_preambles",        EUInt8,       {0, 255},            Write,        {}, u"number_of_response_preambles", u"number_of_response_preambles_help"},

    // The additional device status, which command 48 reads.
    { 94, u"xmtr_specific_status_0",   EBitEnum8, c_deviceStatus0,       Read, c_readPeriodically, u"xmtr_specific_status_0", u"field_device_status_0_help"},
    { 95, u"xmtr_specific_status_1",   EBitEnum8, c_deviceStatus1,       Read, c_readPeriodically, u"xmtr_specific_status_1", u"field_device_status_1_help"},
    { 96, u"xmtr_specific_status_2",   EBitEnum8, c_deviceStatus2,       Read, c_readPeriodically, u"xmtr_specific_status_2", u"field_device_status_2_help"},
    { 97, u"xmtr_specific_status_3",   EBitEnum8, c_communicationErrors, Read, c_readPeriodically, u"xmtr_specific_status_3", u"communications_error_summary_help"},
    { 98, u"xmtr_specific_status_4",   EBitEnum8, c_deviceStatus4,       Read, c_readPeriodically, u"xmtr_specific_status_4", u"field_device_status_help"},
    { 99, u"switch_inputs",            EUInt8,    {0, 255},              Read, {.numberFormat = u"0x%02X", .isReadPeriodically = true}, u"switch_inputs", u""},
    {100, u"extended_device_status",   EUInt8,    {0, 255},              Read, c_readPeriodically, u"extended_device_status", u""},
    {101, u"device_operating_mode",    EUInt8,    {0, 255},              Read, c_readPeriodically, u"device_operating_mode", u""},
    {102, u"standardized_status_0",    EBitEnum8, c_standardizedStatus0, Read, c_readPeriodically, u"standardized_status_0", u""},
    {103, u"standardized_status_1",    EUInt8,    {0, 255},              Read, c_readPeriodically, u"standardized_status_1", u""},
    {104, u"analog_channel_saturated", EEnum8,    c_analogChannels,      Read, c_readPeriodically, u"analog_channel_saturated", u""},
    {105, u"standardized_status_2",    EUInt8,    {0, 255},              Read, c_readPeriodically, u"standardized_status_2", u""},
    {106, u"standardized_status_3",    EUInt8,    {0, 255},              Read, c_readPeriodically, u"standardized_status_3", u""},
    {107, u"analog_channel_fixed",     EEnum8,    c_analogChannels,      Read, c_readPeriodically, u"analog_channel_fixed", u""},
    {108, u"loop_alarm_flag_1",        EBitEnum8, c_loopAlarms0To7,      Read, c_readPeriodically, u"loop_alarm_flag_1", u""},
    {109, u"loop_alarm_flag_2",        EBitEnum8, c_loopAlarms8To15,     Read, c_readPeriodically, u"loop_alarm_flag_2", u""},
    {110, u"loop_alarm_flag_3",        EBitEnum8, c_loopAlarms16To23,    Read, c_readPeriodically, u"loop_alarm_flag_3", u""},
    {111, u"loop_alarm_flag_4",        EBitEnum8, c_loopAlarms24To31,    Read, c_readPeriodically, u"loop_alarm_flag_4", u""},

    // Hidden by default. CDTMCoreImpl makes this parameter visible for HART 7 multiplexers.
    {120, u"long_tag", EAscii, {32}, ReadAndWrite, {.isVisible = false}, u"long_tag_label_text", u"long_tag_help_text"},
};
// clang-format on

// Returns the id of the parameter called `name`. An unknown name does not compile.
consteval std::uint32_t ParameterId(std::u16string_view name)
{
    constexpr const char16_t* standardNames[] = {u"device_status", u"polling_address", u"tag"}; // Ids 0 to 2.
    for (std::uint32_t id = 0; id < std::size(standardNames); ++id)
        if (name == standardNames[id]) return id;
    for (const ParameterDefinition& parameter : c_parameters)
        if (name == parameter.name) return parameter.id;
    throw "There is no such parameter";
}

} // namespace MuxTables
