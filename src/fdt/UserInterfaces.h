// The ProgIDs of the controls that show a DTM's user interfaces.
#pragma once

#include <cstdint>

inline constexpr char16_t c_onlineControlProgId[] = u"Onskor.UICtrl";
inline constexpr char16_t c_instrumentListControlProgId[] = u"ZorvikKX20Mux.InstruListUI";
inline constexpr char16_t c_configurationControlProgId[] = u"ZorvikKX20Mux.ConfigUI";
inline constexpr char16_t c_addressSettingControlProgId[] = u"ZorvikSerialCommDTM.AddrSettingUI";
inline constexpr char16_t c_aboutControlProgId[] = u"Beltaro.DTMInformationView"; // Not for the multiplexer DTM.

// These controls are installed separately, so they may be missing.
inline constexpr char16_t c_offlineControlProgId[] = u"ZorvikKX20MuxOfflineUI.UICtrl";
inline constexpr char16_t c_multiplexerAboutControlProgId[] = u"ZorvikKX20MuxAboutUI.DTMInformationView";

// The ids of the functions that the multiplexer DTM offers to the frame application. Each function opens a control.
inline constexpr std::int32_t c_offlineFunctionId = 2; // For editing the data set. Currently not offered.
inline constexpr std::int32_t c_onlineFunctionId = 3;
inline constexpr std::int32_t c_aboutFunctionId = 10;
inline constexpr std::int32_t c_configurationFunctionId = 50;
inline constexpr std::int32_t c_instrumentListFunctionId = 51;
