/*
 * Checks buffered reading of binary files, the texts of file errors, and the splitting and lookup
 * of paths. The reader tests write a file, open it and read until IsEndOfFile(), either in chunks
 * or byte by byte. They share one file name in the home folder, so each test writes its own
 * content first.
 */
#include "core/BinaryFileReader.h"
#include "core/FileException.h"
#include "core/FileInfo.h"
#include "platform/Files.h"
#include "platform/Settings.h"

#include <gtest/gtest.h>

#include <numeric>

using namespace FileHandling;

namespace {

std::filesystem::path GetTestFile() { return Settings::HomeFolder() / "some.data"; }

// Returns an empty string if nothing was thrown. Other exception types pass through and fail the
// test.
std::string GetErrorText(const auto& work)
{
    try {
        work();
    } catch (const file_exception& error) {
        return error.what();
    }
    return "";
}

} // namespace

TEST(BinaryFileReader, ReadsChunksUpToTheLastByte)
{
    // Each case pairs a file size with the expected chunk sizes. A chunk can exceed the reader's
    // cache of 128 bytes: 1000 bytes arrive as 512 and 488. An empty file or an exact multiple
    // must not produce an extra empty chunk.
    const std::pair<std::size_t, std::vector<std::size_t>> cases[] = {
        {0, {}}, {100, {100}}, {128, {128}}, {512, {512}}, {1000, {512, 488}},
    };
    for (const auto& [size, expectedChunks] : cases) {
        Text content(size, u'\0');
        // Values below 100 take one byte each in the file, so its size equals the character count.
        // The pattern repeats every 100 bytes, not every 128, so a cache block that is read twice
        // or skipped changes the result.
        std::iota(content.begin(), content.end(), u'\0');
        for (char16_t& c : content)
            c %= 100;
        FileAppender(GetTestFile(), true).Write(content);

        BinaryFileReader reader(128);
        reader.Open(GetTestFile());
        std::vector<std::size_t> chunks;
        Text read;
        while (!reader.IsEndOfFile()) {
            std::array<std::uint8_t, 512> chunk;
            chunks.push_back(reader.ReadChunk(chunk));
            // Only the returned number of bytes is valid; the rest of the array is uninitialized.
            read.append(chunk.begin(), chunk.begin() + chunks.back());
        }
        EXPECT_EQ(chunks, expectedChunks) << size;
        EXPECT_EQ(read, content) << size;
    }
}

TEST(BinaryFileReader, ReadsByteByByte)
{
    FileAppender(GetTestFile(), true).Write(u"abcde");
    // The sizes cover no cache, caches smaller than the five-byte file, an exact fit and a larger
    // one.
    for (const std::size_t cacheSize : {0, 1, 2, 5, 100}) {
        BinaryFileReader reader(cacheSize);
        EXPECT_TRUE(reader.IsEndOfFile());
        reader.Open(GetTestFile());
        std::string read;
        while (!reader.IsEndOfFile()) {
            // Peek() must not advance, so the following Read() has to return the same byte.
            const std::uint8_t next = reader.Peek();
            EXPECT_EQ(reader.Read(), next);
            read += static_cast<char>(next);
        }
        EXPECT_EQ(read, "abcde") << cacheSize;
        EXPECT_EQ(GetErrorText([&] { reader.Read(); }), "BinaryFileReader::Read: No more data!");
        EXPECT_EQ(GetErrorText([&] { reader.Peek(); }), "BinaryFileReader::Peek: No more data!");
    }
}

TEST(BinaryFileReader, ReportsTheErrorTextOfTheOperatingSystem)
{
    BinaryFileReader reader(128);
    EXPECT_EQ(GetErrorText([&] { reader.Open(Settings::HomeFolder() / "missing"); }),
              "BinaryFileReader::Open: Failed opening file!, Last error: No such file or directory");
    // A folder can be opened but not read. The error already appears in Open() because that call
    // fills the cache.
    EXPECT_EQ(GetErrorText([&] { reader.Open(Settings::HomeFolder()); }),
              "BinaryFileReader::UpdateCache: Failed reading from file!, Last error: Is a directory");
}

TEST(FileInfo, DistinguishesFilesFromFolders)
{
    FileAppender(GetTestFile(), true).Write(u"abcde");
    const FileInfo file = FileInfo::GetFileInfo(GetTestFile());
    EXPECT_TRUE(file.exists && !file.isFolder);
    EXPECT_EQ(file.size, 5U);
    EXPECT_EQ(file.directory, Files::ToText(Settings::HomeFolder()));

    const FileInfo folder = FileInfo::GetFileInfo(Settings::HomeFolder());
    EXPECT_TRUE(folder.exists && folder.isFolder);
    EXPECT_EQ(folder.size, 0U);
    // A missing path is a normal result with `exists` false, whereas an empty path throws.
    EXPECT_FALSE(FileInfo::GetFileInfo(Settings::HomeFolder() / "missing").exists);
    EXPECT_NE(GetErrorText([] { FileInfo::GetFileInfo(""); }), "");
}

TEST(FileInfo, SplitsPaths)
{
    const struct
    {
        // The extension follows the last dot of the name only, so "/a.b/c" has none. Trailing
        // slashes are dropped before the split, which makes "XML" the name in "/data/XML//".
        const char* path;
        std::u16string_view directory, name, extension;
    } cases[] = {
        {"/data/XML/list.old.xml", u"/data/XML", u"list.old.xml", u"xml"},
        {"/data/XML//", u"/data", u"XML", u""},
        {"list.", u"", u"list.", u""},
        {"/a.b/c", u"/a.b", u"c", u""},
    };
    for (const auto& [path, directory, name, extension] : cases) {
        FileInfo info;
        info.SplitPath(path);
        EXPECT_EQ(info.directory, directory) << path;
        EXPECT_EQ(info.name, name) << path;
        EXPECT_EQ(info.extension, extension) << path;
    }
    // "." is dropped and ".." cancels "NLS", which leaves "/data/XML".
    EXPECT_EQ(FileInfo::ResolvePath("/data/./NLS/../XML"), "/data/XML");
}
