// The user interfaces by their ProgIDs: a frame creates them by these names, and their DTM notifies them by the same.
// Below stand the functions, by their ids, with which the multiplexer's DTM offers its own.
#pragma once

#include <cstdint>

inline constexpr char16_t c_onlineControl[] = u"Onskor.UICtrl";
inline constexpr char16_t c_instrumentListControl[] = u"ZorvikKX20Mux.InstruListUI";
inline constexpr char16_t c_configurationControl[] = u"ZorvikKX20Mux.ConfigUI";
inline constexpr char16_t c_addressSettingControl[] = u"ZorvikSerialCommDTM.AddrSettingUI";
inline constexpr char16_t c_aboutControl[] = u"Beltaro.DTMInformationView"; // Of any DTM.

// The multiplexer's DTM names these two. They are no part of this program.
inline constexpr char16_t c_offlineControl[] = u"ZorvikKX20MuxOfflineUI.UICtrl";
inline constexpr char16_t c_multiplexerAboutControl[] = u"ZorvikKX20MuxAboutUI.DTMInformationView";

inline constexpr std::int32_t c_offlineFunction = 2; // Not offered: its control is missing.
inline constexpr std::int32_t c_onlineFunction = 3;
inline constexpr std::int32_t c_aboutFunction = 10;
inline constexpr std::int32_t c_configurationFunction = 50;
inline constexpr std::int32_t c_instrumentListFunction = 51;
