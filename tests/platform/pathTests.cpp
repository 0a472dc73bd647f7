/*
 * Checks how paths with backslashes and UTF-16 names turn into the bytes a case-sensitive file
 * system holds, and back. The lookup tests build real folders, pass a root through FromSystemPath,
 * append or change names, and expect ToSystemPath to answer with the spelling on disk. FollowLinks
 * works on real links too, while FoldPath and GetRelativePath are compared with tables of plain
 * text.
 */
#include <platform/path.h>

#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

namespace
{

using namespace platform;
namespace fs = std::filesystem;

TEST(path, FindsWhatIsWrittenInAnotherCase)
{
    const tests::TemporaryFolder folder;
    const std::string root = folder.Path().string() + '/';
    for (const char* name : {"Machine/Geo", "both", "Both"})
        fs::create_directories(root + name);
    // One name is spelled in UTF-8 (C3 BC), another with the single byte E4, which is not UTF-8,
    // so lookup has to cope with both in one folder.
    for (const char* name :
         {"Machine/Geo/Table.STL", "Machine/M\xC3\xBCller.xml", "Machine/B\xE4r.xml", "both/a", "Both/A"})
        tests::WriteBytes(root + name, "");

    // An exact spelling wins over one that differs in case, so both\a and Both\a stay apart. Names
    // that are not on disk keep the spelling asked for, after the part that was found: machine\New
    // becomes Machine/New.
    const struct
    {
        std::u16string_view path;
        std::string_view found;
    } cases[] = {
        {u"machine\\GEO\\table.stl", "Machine/Geo/Table.STL"},
        {u"machine/geo\\", "Machine/Geo/"},
        {u"Machine\\m\u00DCLLER.xml", "Machine/M\xC3\xBCller.xml"},
        {u"Machine\\b\u00E4r.xml", "Machine/B\xE4r.xml"},
        {u"both\\a", "both/a"},
        {u"Both\\a", "Both/A"},
        {u"BOTH\\a", "Both/A"},
        {u"machine\\New\\Part.stl", "Machine/New/Part.stl"},
        {u"machine\\..\\MACHINE\\geo", "Machine/../Machine/Geo"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(ToSystemPath(FromSystemPath(root) + std::u16string(each.path)), root + std::string(each.found));
    EXPECT_EQ(ToSystemPath(u""), "");
}

TEST(path, SeesEachNewNameAtOnce)
{
    const tests::TemporaryFolder folder;
    const std::string root = folder.Path().string() + '/';
    tests::WriteBytes(root + "First", "");
    std::this_thread::sleep_for(std::chrono::milliseconds(150)); // long enough to remember the folder
    EXPECT_EQ(ToSystemPath(FromSystemPath(root + "FIRST")), root + "First");
    for (const char* const name : {"Second", "sEcond", "Third"})
    {
        // The folder holds a single file, so each pass renames it: First, Second, sEcond, Third.
        // An answer remembered from the pass before would be wrong.
        for (const fs::directory_entry& entry : fs::directory_iterator(root))
            fs::rename(entry, root + name);
        EXPECT_EQ(ToSystemPath(FromSystemPath(root + "first")), root + "first");
        // After the last rename nothing matches SECOND in any case, so it comes back as it was
        // asked for.
        EXPECT_EQ(ToSystemPath(FromSystemPath(root + "SECOND")), root + (*name == 'T' ? "SECOND" : name));
    }
}

TEST(path, LeadsBackToFoldersInDifferentEncodings)
{
    const tests::TemporaryFolder folder;
    // The UTF-16 path no longer tells which folder was UTF-8 and which was not. Only the names on
    // disk can lead back to the same bytes.
    const std::string path = folder.Path().string() + "/M\xC3\xBCller/B\xE4r/\xE2\x82\xAC";
    fs::create_directories(path);
    EXPECT_EQ(ToSystemPath(FromSystemPath(path)), path);
    EXPECT_TRUE(FromSystemPath(path).ends_with(u"\\M\u00FCller\\B\u00E4r\\\u20AC"));
}

TEST(path, FollowsLinksToFilesThatAreYetToCome)
{
    const tests::TemporaryFolder folder;
    fs::create_directory(folder.Path() / "sub");
    fs::create_symlink("sub/second", folder.Path() / "first");
    // A relative target counts from the folder of its own link, so third means sub/third, which
    // does not exist.
    fs::create_symlink("third", folder.Path() / "sub/second");
    EXPECT_EQ(FollowLinks(folder.Path() / "first"), folder.Path() / "sub/third");
}

TEST(path, FoldsWhatLeadsBack)
{
    // A step up from the root is dropped, but one that starts a relative path has to stay. Slashes
    // become backslashes and a trailing one is kept.
    const struct
    {
        std::u16string_view path;
        std::u16string_view folded;
    } cases[] = {
        {u"\\a\\.\\b\\..\\c.ini", u"\\a\\c.ini"},
        {u"C:/a/../b\\", u"C:\\b\\"},
        {u"\\..\\a", u"\\a"},
        {u"..\\a", u"..\\a"},
        {u"", u""},
    };
    for (const auto& each : cases)
        EXPECT_EQ(FoldPath(each.path), each.folded);
}

TEST(path, FindsTheWayFromOneFolderToAnother)
{
    // There is no way between two drives, nor when either side is not an absolute path.
    const struct
    {
        std::u16string_view folder;
        std::u16string_view target;
        std::optional<std::u16string> way;
    } cases[] = {
        {u"\\a\\b", u"\\a\\c\\x.txt", u"..\\c\\x.txt"},
        {u"\\a\\b\\", u"\\a\\b\\x.txt", u"x.txt"},
        {u"C:\\a", u"C:\\x.txt", u"..\\x.txt"},
        {u"C:\\a", u"D:\\a\\x.txt", std::nullopt},
        {u"\\a", u"x.txt", std::nullopt},
        {u"", u"\\a", std::nullopt},
    };
    for (const auto& each : cases)
        EXPECT_EQ(GetRelativePath(each.folder, each.target), each.way);
}

} // namespace
