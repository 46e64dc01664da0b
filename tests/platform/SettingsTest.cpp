/*
 * Checks how settings are read from and written to one text file in the home folder. Some tests
 * write the file directly and read it through Settings, others change it with Settings::Set and
 * then inspect the bytes, the permissions or the link. The tests share the path of this file, so a
 * test that needs a certain start state creates it itself.
 */
#include "platform/Settings.h"

#include "platform/Files.h"
#include "platform/Numbers.h"

#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include <sys/resource.h>

namespace fs = std::filesystem;

namespace {

// Returns the raw bytes, so that a comparison also covers comments, blank lines and the order of
// entries.
std::string ReadSettingsFile()
{
    std::error_code error;
    const std::vector<std::uint8_t> bytes = Files::Read(Settings::HomeFolder() / "settings", error);
    return {bytes.begin(), bytes.end()};
}

} // namespace

TEST(Settings, ReadsFilesThatWereEditedByHand)
{
    // Mixes both kinds of line ends, blanks around names and values, and a last line without a
    // line end, as text editors may leave them.
    FileAppender(Settings::HomeFolder() / "settings", true)
        .Write(u"# Quotas\r\n"
               u"[SOFTWARE\\Windows]\r\n"
               u"  quota=10000  \r\n"
               u"; Old = 1\n"
               u"Version = 9.0 = new\n"
               u"Name = \n"
               u"Long = " +
               Text(256, u'x') +
               u"\n"
               u"[Other]\n"
               u"quota = many");

    // Sections and names are found regardless of case, and the blanks after 10000 are not part of
    // the value.
    EXPECT_EQ(Settings::GetNumber(u"Software\\Windows", u"Quota"), 10000u);
    // The first equals sign separates the name from the value; later ones belong to the value.
    EXPECT_EQ(Settings::GetText(u"Software\\Windows", u"Version"), u"9.0 = new");
    EXPECT_EQ(Settings::GetText(u"Software\\Windows", u"Name"), u"");
    // A value of 256 characters counts as missing; it is not cut off.
    EXPECT_EQ(Settings::GetText(u"Software\\Windows", u"Long"), std::nullopt);
    EXPECT_EQ(Settings::GetText(u"Software\\Windows", u"; Old"), std::nullopt);
    EXPECT_EQ(Settings::GetText(u"Software", u"Version"), std::nullopt);
    EXPECT_EQ(Settings::GetNumber(u"Other", u"Quota"), std::nullopt);
}

TEST(Settings, AChangeKeepsTheRestOfTheFile)
{
    FileAppender(Settings::HomeFolder() / "settings", true).Write(u"# Ports\n[A]\nx = 1\n\n# Next\n[B]\nx = 2\n");
    const fs::perms ownerOnly = fs::perms::owner_read | fs::perms::owner_write;
    // Permissions that differ from the usual defaults show whether a change to the file preserves
    // them.
    fs::permissions(Settings::HomeFolder() / "settings", ownerOnly);
    // "a" finds the section [A], and the existing line is replaced in place, with the new spelling
    // of its name. The new entry y goes before the blank line that ends the section, and the new
    // section C goes to the end of the file.
    Settings::Set(u"a", u"X", 3);
    Settings::Set(u"A", u"y", u"4");
    Settings::Set(u"C", u"z", u"5");
    EXPECT_EQ(ReadSettingsFile(), "# Ports\n[A]\nX = 3\ny = 4\n\n# Next\n[B]\nx = 2\n\n[C]\nz = 5\n");
    EXPECT_EQ(fs::status(Settings::HomeFolder() / "settings").permissions(), ownerOnly);

    // These texts would not survive a round trip: a line break would start a new section, and
    // outer blanks are dropped when the file is read.
    for (const auto* invalid : {u"1\n[B]", u" outer blanks "})
        EXPECT_THROW(Settings::Set(u"A", u"x", invalid), std::invalid_argument);
    EXPECT_THROW(Settings::Set(u"A", u"x=y", u"1"), std::invalid_argument);
    EXPECT_THROW(Settings::Set(u"A", u"#x", u"1"), std::invalid_argument);
    EXPECT_THROW(Settings::Set(u"A]\n[B", u"x", u"1"), std::invalid_argument);
    EXPECT_EQ(Settings::GetNumber(u"A", u"x"), 3u);

    // If the new file cannot be written completely, the old file stays. A limit of 10 bytes simulates a full disk.
    const std::string before = ReadSettingsFile();
    // By default, this signal ends the process when a write exceeds the limit. If it is ignored,
    // the write fails with an error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit fileSize{};
    getrlimit(RLIMIT_FSIZE, &fileSize);
    // Only the soft limit is lowered. The hard limit stays, because a process without privileges
    // could not raise it again.
    const rlimit tooSmall{10, fileSize.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tooSmall);
    EXPECT_THROW(Settings::Set(u"A", u"x", 5), std::system_error);
    setrlimit(RLIMIT_FSIZE, &fileSize);
    EXPECT_EQ(ReadSettingsFile(), before);
}

// The settings file may be a link to a shared file that does not exist yet.
TEST(Settings, AChangeIsWrittenToTheTargetOfASymbolicLink)
{
    const fs::path link = Settings::HomeFolder() / "settings";
    const fs::path target = Settings::HomeFolder() / "shared" / "all";
    // A link cannot be created while a file with its name exists.
    fs::remove(link);
    fs::create_directories(Settings::HomeFolder());
    // A relative target is resolved from the folder of the link, not from the current directory.
    // Its folder "shared" is not created here.
    fs::create_symlink("shared/all", link);
    // The first round has to create the target, the second one has to change an existing target.
    // Neither may replace the link by a file.
    for (const std::uint32_t value : {1u, 2u}) {
        Settings::Set(u"A", u"x", value);
        EXPECT_TRUE(fs::is_symlink(link));
        EXPECT_TRUE(fs::is_regular_file(target));
        EXPECT_EQ(Settings::GetNumber(u"A", u"x"), value);
    }
    fs::remove(link);
}

TEST(Settings, SeveralThreadsCanWriteAtTheSameTime)
{
    constexpr std::uint32_t c_writers = 4;
    constexpr std::uint32_t c_values = 10;
    {
        // A jthread joins in its destructor, so all writers have finished at the end of this
        // block, before the values are read.
        std::vector<std::jthread> writers;
        for (std::uint32_t writer = 0; writer < c_writers; ++writer) {
            writers.emplace_back([writer] {
                for (std::uint32_t i = 0; i < c_values; ++i)
                    Settings::Set(u"Writer" + NumberToText(writer), u"Value" + NumberToText(i), i);
            });
        }
    }
    // All 40 values share one file. If two writers started from the same old content, one of them
    // would undo the other's change.
    for (std::uint32_t writer = 0; writer < c_writers; ++writer) {
        for (std::uint32_t i = 0; i < c_values; ++i)
            EXPECT_EQ(Settings::GetNumber(u"Writer" + NumberToText(writer), u"Value" + NumberToText(i)), i);
    }
}

TEST(Settings, FoldersAndSerialDevicesHaveDefaultsAndCanBeChanged)
{
    EXPECT_EQ(Settings::SystemFolder(), "");
    EXPECT_EQ(Settings::ApplicationDataFolder(), Settings::HomeFolder() / "data");
    Settings::Set(u"Folders", u"ApplicationData", Files::ToText(Settings::HomeFolder()) + u"/users/");
    EXPECT_EQ(Settings::ApplicationDataFolder(), Settings::HomeFolder() / "users");
    // /dev/null is not a folder, so no folder can exist below it. The result is an empty path.
    Settings::Set(u"Folders", u"ApplicationData", u"/dev/null/users");
    EXPECT_EQ(Settings::ApplicationDataFolder(), "");

    // COM ports are counted from 1, but the ttyS devices from 0.
    EXPECT_EQ(Settings::SerialDevice(3), "/dev/ttyS2");
    Settings::Set(u"Serial ports", u"COM3", u"/dev/pts/7");
    EXPECT_EQ(Settings::SerialDevice(3), "/dev/pts/7");
}
