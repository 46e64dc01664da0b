/*
 * Registers two satellite libraries, creates the channel dictionary that one of them provides, and
 * looks up channels in it through its COM interfaces.
 */
#include "fdt/IChannelDictionary.h"
#include "fdt/IEditableChannelDictionary.h"
#include "peers/satellites/MinimalChannel.h"
#include "platform/ClassRegistry.h"
#include "platform/Files.h"
#include "platform/Library.h"
#include "platform/Settings.h"

#include <gtest/gtest.h>

TEST(SatelliteLibraries, CreateAChannelDictionaryThatFindsChannelsByIndexAndId)
{
    Settings::Set(u"Folders", u"System", Files::ToText(LIBRARY_FOLDER));
    // The folder /nowhere holds no library, so registration succeeds only through the System
    // folder set above.
    EXPECT_EQ(RegisterLibrary(u"TroskSatellite_02.dll", "/nowhere"), S_OK);
    EXPECT_FALSE(ClassRegistry::Find(CLSID_ChannelDictionary));
    EXPECT_EQ(RegisterLibrary(u"TroskSatellite_01.dll", "/nowhere"), S_OK);

    const ComPtr<IChannelDictionary> dictionary =
        ClassRegistry::Create(CLSID_ChannelDictionary).As<IChannelDictionary>();
    // The channels are added in descending order, so that index 1 returning Channel_002 proves
    // that indexes start at 1 and follow the order of insertion, not of the ids.
    for (const char16_t* id : {u"Channel_002", u"Channel_001"}) {
        const ComPtr<MinimalChannel> channel = MakeObject<MinimalChannel>(id, 1, u"");
        dictionary.As<IEditableChannelDictionary>()->Add(Bstr(id).Get(), channel->Identity());
    }
    const auto pathOf = [&](const Variant& key) {
        ComPtr<IFdtChannel> channel;
        Bstr path;
        if (Failed(dictionary->GetItem(&key.Get(), channel.Out()))) return Text(u"none");
        channel->GetChannelPath(path.Out());
        return Text(path);
    };
    EXPECT_EQ(pathOf(1), u"Channel_002");
    EXPECT_EQ(pathOf(u"Channel_001"), u"Channel_001");
    EXPECT_EQ(pathOf(3), u"none");
    EXPECT_EQ(pathOf(u"channel_001"), u"none");
}
