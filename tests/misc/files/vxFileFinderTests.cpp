/*
 * Builds small trees in a temporary folder and checks what the finder lists, in which order, and
 * what DeleteFolderTree removes. Create and the symlink calls work on system paths; At turns such
 * a path into the text that the tested code takes, and Below turns results into names relative to
 * the test's folder. Links need the most care: a search must not run in circles, and a deletion
 * must not leave its tree.
 */
#include <misc/files/vxFileFinder.h>

#include <misc/files/filesystem.h>

#include <platform/path.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxFileFinder;
using misc::vxstring;
using testing::ElementsAre;
namespace fs = std::filesystem;

class vxFileFinderTest : public testing::Test
{
protected:
    void Create(const std::string& name, std::size_t size = 0) const
    {
        fs::create_directories((m_path / name).parent_path());
        tests::WriteBytes(m_path / name, std::string(size, 'x'));
    }

    [[nodiscard]] vxstring At(const std::string& name) const
    {
        return platform::FromSystemPath((m_path / name).string());
    }

    /// The paths as they are below the folder of the test.
    [[nodiscard]] std::vector<std::string> Below(const std::vector<vxstring>& paths) const
    {
        std::vector<std::string> names;
        // Cuts off the test's folder and the separator behind it, so a path has to lie below that
        // folder.
        for (const vxstring& path : paths)
            names.push_back(path.ToAscii().substr(m_path.string().size() + 1));
        return names;
    }

    const tests::TemporaryFolder m_folder;
    const fs::path m_path = m_folder.Path();
};

TEST_F(vxFileFinderTest, FindsFilesInTheGivenOrder)
{
    Create("a/x.txt", 2);
    Create("a/deep/y", 1);
    Create("b.txt", 3);
    // Sizes 1, 2 and 3 rise in the order of the paths, so both sorts expect the same lists.
    // Without recursion the folder a is still listed, just not entered.
    const struct
    {
        bool recursive;
        std::uint32_t sortMode;
        std::vector<std::string> files;
        std::vector<std::string> folders;
    } cases[] = {
        {true, vxFileFinder::ByPath, {"a\\deep\\y", "a\\x.txt", "b.txt"}, {"a", "a\\deep"}},
        {true, vxFileFinder::BySize, {"a\\deep\\y", "a\\x.txt", "b.txt"}, {"a", "a\\deep"}},
        {false, vxFileFinder::ByCreationTime, {"b.txt"}, {"a"}},
    };
    for (const auto& each : cases)
    {
        vxFileFinder finder(At(""));
        EXPECT_TRUE(finder.Find(each.recursive, each.sortMode));
        EXPECT_EQ(Below(finder.GetFiles()), each.files) << each.sortMode;
        EXPECT_EQ(Below(finder.GetFolders()), each.folders) << each.sortMode;
    }
}

TEST_F(vxFileFinderTest, FindsAFileOnceForEachPatternThatItFits)
{
    for (const char* name : {"a.txt", "B.TXT", "readme", "abc.text"})
        Create(name);
    // Patterns ignore case here, but the sorting does not and puts B before a. An ending of .*
    // also fits a name without a dot, so R*.* finds readme. The file a.txt fits both *.txt and
    // a.*, hence twice. The pattern a must cover the whole name and finds nothing.
    const struct
    {
        std::vector<const char16_t*> patterns;
        std::vector<std::string> files;
    } cases[] = {
        {{u"*.txt", u"a.*"}, {"B.TXT", "a.txt", "a.txt"}},
        {{u"*.*"}, {"B.TXT", "a.txt", "abc.text", "readme"}},
        {{u"R*.*"}, {"readme"}},
        {{u"?.t?t"}, {"B.TXT", "a.txt"}},
        {{u"a*t*t"}, {"a.txt", "abc.text"}},
        {{u"a"}, {}},
    };
    for (const auto& each : cases)
    {
        vxFileFinder finder(At(""));
        for (const char16_t* pattern : each.patterns)
            finder.AddPattern(pattern);
        EXPECT_EQ(finder.Find(false, vxFileFinder::ByPath), !each.files.empty());
        EXPECT_EQ(Below(finder.GetFiles()), each.files);
    }
}

TEST_F(vxFileFinderTest, FindsNothingInEmptyOrMissingFolders)
{
    for (const char* name : {"", "missing"})
    {
        vxFileFinder finder(At(name));
        EXPECT_FALSE(finder.Find(true, vxFileFinder::ByPath));
        EXPECT_FALSE(finder.FindFolders(true));
        EXPECT_TRUE(finder.GetFiles().empty() && finder.GetFolders().empty());
        EXPECT_THAT(finder.GetPatterns(), ElementsAre(u"*"));
    }
}

TEST_F(vxFileFinderTest, EntersNoFolderThatItIsInside)
{
    Create("a/b/file");
    Create("c/other");
    Create("outside");
    // Relative targets start at the folder that holds the link: up leads to a, root to the test's
    // own folder, and a/c to the c beside a.
    fs::create_directory_symlink("..", m_path / "a/b/up");
    fs::create_directory_symlink("..", m_path / "a/root");
    fs::create_directory_symlink("../c", m_path / "a/c");

    vxFileFinder finder(At("a"));
    EXPECT_TRUE(finder.FindFolders(true));
    EXPECT_THAT(Below(finder.GetFolders()), ElementsAre("a\\b", "a\\b\\up", "a\\c", "a\\root"));

    vxFileFinder files(At("a"));
    EXPECT_TRUE(files.Find(true, vxFileFinder::ByPath));
    EXPECT_THAT(Below(files.GetFiles()), ElementsAre("a\\b\\file", "a\\c\\other"));
}

TEST_F(vxFileFinderTest, MergesSortedLists)
{
    for (const char* name : {"a", "b", "c"})
        Create(name);
    vxFileFinder finder;
    finder.GetFiles() = {At("a"), At("c")};
    std::vector<vxstring> others = {At("b")};
    // Both lists go in sorted by path; the result ends up in finder, and others is left empty.
    finder.MergeFiles(others, vxFileFinder::ByPath);
    EXPECT_THAT(Below(finder.GetFiles()), ElementsAre("a", "b", "c"));
    EXPECT_TRUE(others.empty());
}

TEST_F(vxFileFinderTest, RefusesUnknownOrders)
{
    vxFileFinder finder(At(""));
    std::vector<vxstring> others;
    EXPECT_THAT([&] { finder.Find(false, 4); }, tests::Raises(0, u"vxFileFinder::SortFiles -> Unknown sort mode"));
    EXPECT_THAT([&] { finder.MergeFiles(others, 0); },
                tests::Raises(0, u"vxFileFinder::MergeFiles -> Unknown sort mode"));
}

TEST(vxFileFinder, ComparesNamesWithPatterns)
{
    // Unlike Find, this comparison minds case and needs a dot for *.*. In a*b*c the second star is
    // an ordinary character, so ab*c fits and abc does not, while a*.t* may have one wild star on
    // each side of the dot. The text around a star may overlap: ab and ba share the b of aba.
    const struct
    {
        const char16_t* pattern;
        const char16_t* file;
        bool matches;
    } cases[] = {
        {u"*", u"README", true},
        {u"*", u"a.txt", true},
        {u"*.*", u"C:\\dir\\a.txt", true},
        {u"*.*", u"README", false},
        {u"*.txt", u"a.TXT", false},
        {u"a*.t*", u"abc.txt", true},
        {u"a*.t*", u"bc.txt", false},
        {u"ab.*", u"ab.c", true},
        {u"ab.*", u"ab", false},
        {u"*abc", u"ab", false},
        {u"ab*ba", u"aba", true},
        {u"a*b*c", u"ab*c", true},
        {u"a*b*c", u"abc", false},
        {u"abc", u"abc", true},
        {u"abc", u"abcd", false},
    };
    for (const auto& each : cases)
    {
        vxFileFinder finder;
        EXPECT_FALSE(finder.IsFileMatching(each.file));
        // The pattern under test comes second, so one that does not fit must not end the
        // comparison.
        finder.AddPattern(u"no such name");
        finder.AddPattern(each.pattern);
        EXPECT_EQ(finder.IsFileMatching(each.file), each.matches) << vxstring(each.pattern).ToAscii();
    }
}

TEST_F(vxFileFinderTest, DeletesATreeButNotWhatItsLinksLeadTo)
{
    Create("a/b/c/file");
    // The byte \xFC alone is not valid UTF-8, and these two names differ just in case. Further
    // down, a backslash is part of a name and not a separator. A deletion that went from names to
    // text and back could miss such entries.
    Create("a/M\xFCller");
    Create("a/m\xFCller");
    Create("kept/file");
    fs::create_directory_symlink("../kept", m_path / "a/folder");
    fs::create_directory_symlink("..", m_path / "a/b/parent");
    fs::create_symlink("nowhere", m_path / "a/nothing");
    fs::create_directory_symlink("kept", m_path / "link");
    Create("a/back\\slash");
    Create("a/B\xE4r/file");
    fs::create_directory_symlink("../kept", m_path / "a/B\xC3\xA4r"); // in text the same name

    EXPECT_FALSE(misc::DeleteFolderTree(At("kept/file")));
    EXPECT_FALSE(misc::DeleteFolderTree(At("missing")));
    // The folder is called a: it is found without regard to case.
    EXPECT_TRUE(misc::DeleteFolderTree(At("A")));
    // Removes the link itself; the slashes behind it must not lead into kept.
    EXPECT_TRUE(misc::DeleteFolderTree(At("link//")));
    EXPECT_TRUE(fs::exists(m_path / "kept/file"));
    EXPECT_EQ(std::distance(fs::directory_iterator(m_path), {}), 1);
}

TEST_F(vxFileFinderTest, NeverDeletesTheRoot)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "only root can have another root folder";
    Create("marker");
    // A process cannot simply take back a chroot, and later tests need the real root, so a child
    // does it.
    const pid_t child = tests::Fork(
        [&]
        {
            // A failed assertion returns from the lambda, so no deletion is tried unless the
            // marker shows that / is now the test's folder.
            ASSERT_EQ(chroot(m_path.c_str()), 0);
            ASSERT_TRUE(fs::exists("/marker"));
            // chroot leaves the working directory where it was, outside the new root.
            fs::current_path("/");
            for (const char16_t* root : {u"\\", u"//", u"\\."})
                EXPECT_FALSE(misc::DeleteFolderTree(root));
            EXPECT_TRUE(fs::exists("/marker"));
        });
    EXPECT_EQ(tests::WaitFor(child), 0);
}

} // namespace
