#include "platform/ClassRegistry.h"
#include "platform/Library.h"

#include <gtest/gtest.h>

// Frames and other DTMs know the user interfaces by these names.
TEST(ControlLibraries, RegisterTheirClassesUnderTheKnownNames)
{
    constexpr std::pair<std::u16string_view, std::u16string_view> c_controls[] = {
        {u"Onskor.so", u"Onskor.UICtrl"},
        {u"Pimbra.so", u"ZorvikKX20Mux.InstruListUI"},
        {u"Quenlo.so", u"ZorvikKX20Mux.ConfigUI"},
        {u"Adrovy.so", u"ZorvikSerialCommDTM.AddrSettingUI"},
        {u"Beltaro.so", u"Beltaro.DTMInformationView"}};
    for (const auto& [library, progId] : c_controls) {
        EXPECT_EQ(RegisterLibrary(library, LIBRARY_FOLDER), S_OK);
        const std::optional<GUID> id = ClassRegistry::FindByProgId(progId);
        ASSERT_TRUE(id) << ToUtf8(progId);
        EXPECT_EQ(ClassRegistry::ProgIdOf(*id), Text(progId) + u".1");
    }
}
