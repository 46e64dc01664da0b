// The ProgIDs of the controls, which show the user interfaces of a DTM. The frame creates a control by its ProgID, and
// the DTM uses the ProgID to notify the control.
#pragma once

#include <cstdint>

inline constexpr char16_t c_onlineControl[] = u"Onskor.UICtrl";
inline constexpr char16_t c_instrumentListControl[] = u"ZorvikKX20Mux.InstruListUI";
inline constexpr char16_t c_configurationControl[] = u"ZorvikKX20Mux.ConfigUI";
inline constexpr char16_t c_addressSettingControl[] = u"ZorvikSerialCommDTM.AddrSettingUI";
inline constexpr char16_t c_aboutControl[] = u"Beltaro.DTMInformationView"; // Used by all DTMs.

// The multiplexer DTM also refers to these two controls, but they are not part of this program.
inline constexpr char16_t c_offlineControl[] = u"ZorvikKX20MuxOfflineUI.UICtrl";
inline constexpr char16_t c_multiplexerAboutControl[] = u"ZorvikKX20MuxAboutUI.DTMInformationView";

// The ids of the multiplexer DTM's functions that open the controls. The DTM does not offer the offline function,
// because its control is not part of this program.
inline constexpr std::int32_t c_offlineFunction = 2;
inline constexpr std::int32_t c_onlineFunction = 3;
inline constexpr std::int32_t c_aboutFunction = 10;
inline constexpr std::int32_t c_configurationFunction = 50;
inline constexpr std::int32_t c_instrumentListFunction = 51;
