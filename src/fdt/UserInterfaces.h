// The ProgIDs of the controls, which show the user interfaces of a DTM. The frame creates a control by its ProgID, and
// the DTM uses the ProgID to notify the control.
#pragma once

#include <cstdint>

inline constexpr char16_t c_onlineControlProgId[] = u"Onskor.UICtrl";
inline constexpr char16_t c_instrumentListControlProgId[] = u"ZorvikKX20Mux.InstruListUI";
inline constexpr char16_t c_configurationControlProgId[] = u"ZorvikKX20Mux.ConfigUI";
inline constexpr char16_t c_addressSettingControlProgId[] = u"ZorvikSerialCommDTM.AddrSettingUI";
inline constexpr char16_t c_aboutControlProgId[] = u"Beltaro.DTMInformationView"; // Used by all DTMs.

// The multiplexer DTM also refers to these two controls, but they are not part of this program.
inline constexpr char16_t c_offlineControlProgId[] = u"ZorvikKX20MuxOfflineUI.UICtrl";
inline constexpr char16_t c_multiplexerAboutControlProgId[] = u"ZorvikKX20MuxAboutUI.DTMInformationView";

// The ids of the multiplexer DTM's functions that open the controls. The DTM does not offer the offline function,
// because its control is not part of this program.
inline constexpr std::int32_t c_offlineFunctionId = 2;
inline constexpr std::int32_t c_onlineFunctionId = 3;
inline constexpr std::int32_t c_aboutFunctionId = 10;
inline constexpr std::int32_t c_configurationFunctionId = 50;
inline constexpr std::int32_t c_instrumentListFunctionId = 51;
