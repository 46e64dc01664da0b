/*
 * Turns two constant tables into menu trees, one for the online and one for the offline user
 * interface. Each table is a flat list in display order, in which a depth number replaces nested
 * structures. BuildMenus walks a table once and derives the OpenMenu and CloseMenu calls from the
 * change in depth. Parameter names are resolved at compile time, so at run time an entry is just a
 * number.
 */
#include "DtmSpecific/MenuInitializer.h"

#include "DeviceModel/descriptions/IMenuBuilder.h"
#include "DtmSpecific/ParameterTable.h"
#include "fdt/UserInterfaces.h"
#include "framework/base/BaseException.h"

#include <initializer_list>

namespace {

// Stored in Entry::parameter in place of an id, so no real parameter may have this id.
constexpr std::uint32_t c_separator = 0xFFFFFFFF;

// A menu entry: the name of a parameter, or "-" for a separator.
struct Entry
{
    // Tests only the first character, so any name that starts with '-' becomes a separator. The
    // constructor is implicit, which lets the tables list bare strings.
    consteval Entry(const char16_t* name) : parameter(name[0] == u'-' ? c_separator : MuxTables::ParameterId(name)) {}

    std::uint32_t parameter;
};

struct Menu
{
    // May exceed the depth of the row before by at most one, because BuildMenus does not open the
    // levels in between.
    int depth; // 0 for a top-level menu, 1 for a submenu of the last top-level menu, and so on.
    const char16_t* title;
    std::initializer_list<Entry> entries;
};

// clang-format off
constexpr Menu c_onlineMenus[] = {
    {0, u"{online_par_menu}", {}},
    {1,
     u"{dev_data_menu}",
     {u"manufacturer_id", u"tag", u"long_tag", u"descriptor", u"message", u"date", u"-",
      u"device_type", u"physical_signaling_code", u"-",
      u"universal_revision", u"transmitter_revision", u"software_revision", u"hardware_revision", u"-",
      u"device_flags", u"device_id", u"request_preambles", u"response_preambles", u"-",
      u"Multiplexer_Type", u"Firmware_Build"}},
    {1,
     u"{conn_settings_menu}",
     {u"gender", u"scanmode", u"searchalgorithm", u"scancommand", u"busyretrycount", u"commretrycount"}},
    {2,
     u"{more_conn_settings_menu}",
     {u"phsical_signaling_on_loops", u"max_delayed_responses_primary_host", u"num_delayed_responses_used_primary_host",
      u"max_delayed_responses_secondary_host", u"num_delayed_responses_used_secondary_host",
      u"max_instruments_connected", u"max_instruments_data_store", u"num_instruments_on_instrument_list",
      u"num_instruments_on_scan_list"}},
    {1,
     u"{command_48_menu}",
     {u"xmtr_specific_status_0", u"xmtr_specific_status_1", u"xmtr_specific_status_2", u"xmtr_specific_status_3",
      u"xmtr_specific_status_4", u"switch_inputs", u"extended_device_status", u"device_operating_mode",
      u"standardized_status_0", u"standardized_status_1", u"analog_channel_saturated", u"standardized_status_2",
      u"standardized_status_3", u"analog_channel_fixed", u"loop_alarm_flag_1", u"loop_alarm_flag_2",
      u"loop_alarm_flag_3", u"loop_alarm_flag_4"}},
    {1, u"{hart_port_menu}", {u"stx_self", u"ack_self", u"burst_self", u"stx_other", u"ack_other", u"burst_other"}},
};
// clang-format on

constexpr Menu c_offlineMenus[] = {{0, u"{offline_par_menu}", {u"manufacturer_id"}}};

void BuildMenus(IMenuBuilder& menus, const char16_t* progId, std::span<const Menu> table)
{
    menus.BeginMenus(progId, false);
    int depth = 0;
    for (const Menu& menu : table) {
        // The local depth counts the open menus. After {more_conn_settings_menu} (depth 2) it is
        // 3, so the next row with depth 1 closes two menus and leaves only the top-level menu
        // open.
        for (; depth > menu.depth; --depth)
            menus.CloseMenu();
        menus.OpenMenu(menu.title, {}, true);
        ++depth;
        for (const Entry& entry : menu.entries)
            entry.parameter == c_separator ? menus.AddSeparator({}, true)
                                           : menus.AddParameter(entry.parameter, true, false);
    }
    // No further row closes the last menus. After the online table, which ends at depth 1, two are
    // still open.
    for (; depth > 0; --depth)
        menus.CloseMenu();
}

} // namespace

void CMenuInitializer::Initialize()
{
    try {
        BuildMenus(m_menus, c_onlineControlProgId, c_onlineMenus);
        BuildMenus(m_menus, c_offlineControlProgId, c_offlineMenus);
    } catch (...) {
        LogException({});
    }
}
