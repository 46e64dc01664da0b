/*
 * Checks how a CRepository writes its items to a stream and merges them back, and when it counts
 * as modified. The tests share one byte image of three items, which serves both as the expected
 * output and as the input. Reading a complete stream clears the modified state, while writing
 * leaves it to the caller.
 */
#include "framework/data/Repository.h"

#include "framework/data/StreamWrapper.h"
#include "platform/ComObject.h"
#include "tests/framework/Failure.h"

#include <gtest/gtest.h>

using Bytes = std::vector<std::uint8_t>;

namespace {

// A saved repository: the item count, then the name, type and value of each item.
// clang-format off
const Bytes c_threeItems = {
    3, 0, 0, 0,
    2, 0, 0, 0, 'A', 0,   11, 0,   0xFF, 0xFF,
    2, 0, 0, 0, 'a', 0,    8, 0,   6, 0, 0, 0, 'a', 0, 'b', 0, 0, 0,
    2, 0, 0, 0, 'b', 0,    3, 0,   7, 0, 0, 0};
// clang-format on

} // namespace

TEST(Repository, WritesItsItemsInTheOrderOfTheirNames)
{
    CRepository repository;
    // The items are added in reverse order. The output is sorted by character code, so A comes
    // before a, and a before b.
    repository.SetItem(u"b", Variant(7));
    repository.SetItem(u"a", Variant(u"ab"));
    repository.SetItem(u"A", Variant(true));

    const ComPtr<IStream> stream = CStreamWrapper::CreateMemoryStream();
    CStreamWrapper wrapper(stream);
    repository.WriteToStream(wrapper);
    EXPECT_EQ(ReadAllBytes(*stream), c_threeItems);
    EXPECT_TRUE(repository.IsModified());
}

// If the stream belongs to another thread, the DTM handles other calls during each write. These calls can add items.
TEST(Repository, CanBeChangedWhileItIsSaved)
{
    struct Target final : ComObject<IStream>
    {
        HRESULT Read(void*, std::uint32_t, std::uint32_t*) override { return E_NOTIMPL; }
        HRESULT Write(const void* bytes, std::uint32_t count, std::uint32_t* written) override
        {
            // Adds an item during each write. The saved data must still hold the count and the
            // items from the start of the save.
            repository.SetItem(u"c", Variant(1));
            return content->Write(bytes, count, written);
        }
        HRESULT Seek(std::int64_t, std::uint32_t, std::uint64_t*) override { return E_NOTIMPL; }

        CRepository repository;
        const ComPtr<IStream> content = MakeMemoryStream();
    };
    const ComPtr<Target> target = MakeObject<Target>();
    CStreamWrapper loaded(MakeMemoryStream(c_threeItems));
    target->repository.ReadFromStream(loaded);
    CStreamWrapper saved(target);
    target->repository.WriteToStream(saved);
    EXPECT_EQ(ReadAllBytes(*target->content), c_threeItems);
    // Loading cleared the modified state, so it can only come from the item added during the save.
    EXPECT_TRUE(target->repository.IsModified());
}

TEST(Repository, KeepsItemsThatAreNotInTheStream)
{
    CRepository repository;
    repository.SetItem(u"z", Variant(1));
    repository.SetItem(u"b", Variant(1));
    CStreamWrapper stream(MakeMemoryStream(c_threeItems));
    repository.ReadFromStream(stream);
    EXPECT_FALSE(repository.IsModified());
    // Loading merges by name: z is not in the stream and stays, while b changes from 1 to 7.
    EXPECT_EQ(VariantToInt(repository.GetItem(u"z")), 1);
    EXPECT_EQ(VariantToInt(repository.GetItem(u"b")), 7);
    EXPECT_EQ(VariantToText(repository.GetItem(u"a")), u"ab");
    EXPECT_EQ(repository.GetItem(u"A").Type(), VT_BOOL);
    EXPECT_EQ(Failure([&] { repository.GetItem(u"B"); }), "CRepository: Item not found");

    repository.SetItem(u"b", Variant(7)); // Setting the same value again counts as a change.
    EXPECT_TRUE(repository.IsModified());
    // Four zero bytes are an item count of 0, which is a complete stream without items.
    CStreamWrapper emptyStream(MakeMemoryStream(Bytes(4)));
    repository.ReadFromStream(emptyStream);
    EXPECT_FALSE(repository.IsModified());
}

TEST(Repository, CountsAsModifiedAfterReadingADamagedStream)
{
    CRepository repository;
    // A new repository may already count as modified, so this makes sure that the state checked
    // below comes from the failed read.
    repository.ResetModified();
    // The count and the first item take 4 + 10 = 14 bytes, and the second item ends at 32. A cut
    // at 30 therefore hits its text, after A has already been stored.
    CStreamWrapper stream(MakeMemoryStream(std::span(c_threeItems).first(30)));
    EXPECT_NE(Failure([&] { repository.ReadFromStream(stream); }), "none");
    EXPECT_TRUE(repository.IsModified());
    EXPECT_EQ(repository.GetItem(u"A").Type(), VT_BOOL);
}
