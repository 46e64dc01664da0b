/*
 * Checks the file helpers against real files below Settings::HomeFolder(). The tests cover turning
 * configured Windows-style paths into existing paths, listing a folder tree, error codes when
 * reading, creating folders, and several writers on one file. Two helpers create a one-byte file
 * with its folders and read a file back as text.
 */
#include "platform/Files.h"

#include "platform/Settings.h"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

void CreateFile(const fs::path& file)
{
    // The folder has to exist first, because opening a file for writing does not create it.
    Files::CreateFolder(file.parent_path());
    FileAppender(file, true).Write(u"x");
}

std::string ReadText(const fs::path& file)
{
    std::error_code error;
    const std::vector<std::uint8_t> bytes = Files::Read(file, error);
    EXPECT_FALSE(error) << error.message();
    return {bytes.begin(), bytes.end()};
}

} // namespace

TEST(Files, ResolvesConfiguredPaths)
{
    const fs::path folder = Settings::HomeFolder() / "dtm/";
    CreateFile(folder / "XML/DTMInfo.xml");
    CreateFile(folder / "schemas/Hart/a.xml");

    // Names are matched without regard to case as far as they exist; the rest is kept as written.
    // "SCHEMAS\New\b.xml" thus becomes "schemas/New/b.xml". A leading backslash still means a path
    // below `folder`, while a leading slash or a drive with a backslash means the root:
    // "C:\USR\lib" becomes "/usr/lib".
    const struct
    {
        std::u16string_view text;
        fs::path path;
    } cases[] = {
        {u".\\XML\\DTMInfo.xml", folder / "XML/DTMInfo.xml"},
        {u"./XML/.\\DTMInfo.xml", folder / "XML/DTMInfo.xml"},
        {u".\\xml\\dtminfo.XML", folder / "XML/DTMInfo.xml"},
        {u"schemas\\HART", folder / "schemas/Hart"},
        {u"SCHEMAS\\New\\b.xml", folder / "schemas/New/b.xml"},
        {u"\\XML", folder / "XML"},
        {u"..\\No such", folder / "../No such"},
        {u"", folder},
        {u"/usr/No such\\file", "/usr/No such/file"},
        {u"C:\\USR\\lib", "/usr/lib"},
        {u"C:", folder / "C:"},
    };
    for (const auto& [text, path] : cases)
        EXPECT_EQ(Files::Resolve(text, folder), path);
}

TEST(Files, ListsEachFileOnceDespiteSymbolicLinks)
{
    const fs::path folder = Settings::HomeFolder() / "tree";
    for (const char* file : {"b.xml", "sub/a.xml", "sub/deep/c.xml", ".hidden/d.xml", "sub/.e.xml"})
        CreateFile(folder / file);
    // Both links lead back to a folder that contains them, so following them blindly would never
    // end or would list files twice.
    fs::create_directory_symlink(folder, folder / "sub/up");
    fs::create_directory_symlink(folder / "sub", folder / "sub/deep/up");

    // Names that start with a dot are left out, whether folder or file. The comparison also fixes
    // the order of the result.
    const std::vector<fs::path> expected = {folder / "b.xml", folder / "sub/a.xml", folder / "sub/deep/c.xml"};
    EXPECT_EQ(Files::ListFilesRecursively(folder), expected);
    EXPECT_TRUE(Files::ListFilesRecursively(folder / "missing").empty());
}

TEST(Files, ReportsWhyReadingFailed)
{
    std::error_code error;
    EXPECT_TRUE(Files::Read(Settings::HomeFolder() / "missing", error).empty());
    EXPECT_EQ(error, std::errc::no_such_file_or_directory);
    EXPECT_TRUE(Files::Read(Settings::HomeFolder(), error).empty());
    EXPECT_EQ(error, std::errc::is_a_directory);

    // Each "x" takes one byte in the file, so the byte count must equal the character count. The
    // successful read must also clear the error left by the previous one.
    const std::u16string large(200'000, u'x');
    FileAppender(Settings::HomeFolder() / "large", true).Write(large);
    EXPECT_EQ(Files::Read(Settings::HomeFolder() / "large", error).size(), large.size());
    EXPECT_FALSE(error);
}

TEST(Files, CreateFolderReturnsWhetherTheFolderIsNew)
{
    const fs::path folder = Settings::HomeFolder() / "a/b/c";
    EXPECT_TRUE(Files::CreateFolder(folder / ""));
    EXPECT_FALSE(Files::CreateFolder(folder));
    CreateFile(folder / "file");
    // "file" is a regular file, so nothing can be created below it. The result is false, as for an
    // existing folder, and no exception.
    EXPECT_FALSE(Files::CreateFolder(folder / "file/d"));
}

TEST(FileAppender, SeveralWritersAppendToOneFile)
{
    const fs::path file = Settings::HomeFolder() / "log";
    FileAppender(file, true).Write(u"old\n");
    // `true` discards what the file contains, so "old" is gone; `false` below keeps the content.
    FileAppender first(file, true);
    FileAppender second(file, false);
    first.Write(u"ä\n");
    second.Write(u"b\n");
    // This must land after the text of the second writer, not at the position where the first
    // writer stopped.
    first.Write(u"c\n");
    EXPECT_EQ(ReadText(file), "ä\nb\nc\n");

    EXPECT_THROW(FileAppender(Settings::HomeFolder() / "missing/log", false), std::system_error);
}
