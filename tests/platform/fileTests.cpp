#include <platform/file.h>

#include <platform/path.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

using namespace platform;
namespace fs = std::filesystem;
using Access = File::Access;

class FileTest : public testing::Test
{
protected:
    [[nodiscard]] std::u16string At(const std::string& name) const { return FromSystemPath((m_path / name).string()); }

    const tests::TemporaryFolder m_folder;
    const fs::path m_path = m_folder.Path();
};

TEST_F(FileTest, RefusesWhatCantBeOpened)
{
    fs::create_directory(m_path / "folder");
    tests::WriteBytes(m_path / "taken", "old");
    fs::create_symlink("nowhere", m_path / "link");
    ASSERT_EQ(mkfifo((m_path / "pipe").c_str(), 0600), 0);
    fs::create_symlink("pipe", m_path / "to pipe");
    fs::create_symlink("/dev/zero", m_path / "to endless");
    fs::create_symlink("taken", m_path / "to taken");

    const struct
    {
        const char* name;
        Access access;
        int error;
    } cases[] = {
        {"missing", Access::Read, ENOENT},
        {"missing", Access::Update, ENOENT},
        {"folder", Access::Read, EISDIR},
        {"pipe", Access::Read, EINVAL}, // nobody writes to it
        {"to pipe", Access::Read, EINVAL},
        {"to endless", Access::Read, EINVAL},
        {"folder", Access::Write, EISDIR},
        {"pipe", Access::Write, ENXIO}, // nobody reads from it
        {"pipe", Access::Append, ENXIO},
        {"missing/file", Access::Write, ENOENT},
        {"taken/file", Access::Write, ENOTDIR},
        {"taken", Access::CreateNew, EEXIST},
        {"TAKEN", Access::CreateNew, EEXIST},
        {"link", Access::CreateNew, EEXIST},
    };
    for (const auto& each : cases)
        EXPECT_EQ(tests::ErrorOf([&] { File(At(each.name), each.access); }), each.error) << each.name;
    EXPECT_EQ(File(At("to taken"), Access::Read).GetSize(), 3U);
    EXPECT_EQ(tests::ReadBytes(m_path / "taken"), "old");
}

TEST_F(FileTest, WritesAsItsAccessSays)
{
    tests::WriteBytes(m_path / "file", "0123");
    File(At("file"), Access::Append).Write("45", 2);
    EXPECT_EQ(tests::ReadBytes(m_path / "file"), "012345");

    File update(At("file"), Access::Update);
    update.SetPosition(4);
    update.Write("ab", 2);
    update.SetPosition(3);
    char read[8] = {};
    EXPECT_EQ(update.Read(read, sizeof read), 3u);
    EXPECT_STREQ(read, "3ab");

    File(At("file"), Access::Write).Write("x", 1);
    EXPECT_EQ(tests::ReadBytes(m_path / "file"), "x");
}

TEST_F(FileTest, TellsWhetherOthersMayHaveWrittenIt)
{
    const fs::path file = m_path / "file";
    tests::WriteBytes(file, "x");
    const auto isOnlyOurs = [&](mode_t mode)
    {
        EXPECT_EQ(chmod(file.c_str(), mode), 0);
        return File(At("file"), Access::Read).IsOnlyOurs();
    };
    EXPECT_TRUE(isOnlyOurs(0644));
    EXPECT_TRUE(isOnlyOurs(0664));
    EXPECT_FALSE(isOnlyOurs(0646));
    constexpr uid_t Another = 12345;
    const bool isOthers = chown(file.c_str(), Another, Another) == 0; // only the administrator may do that
    EXPECT_EQ(isOnlyOurs(0644), !isOthers);
    if (isOthers)
    {
        EXPECT_EQ(chown(file.c_str(), geteuid(), Another), 0);
        EXPECT_FALSE(isOnlyOurs(0664)) << "of another group";
    }
}

TEST_F(FileTest, ReachesBeyondFourGibibytes)
{
    constexpr std::uint64_t Far = 5ull << 30;
    File file(At("large"), Access::Write);
    file.SetPosition(Far);
    file.Write("x", 1);
    EXPECT_EQ(file.GetPosition(), Far + 1);
    EXPECT_EQ(GetFileStatus(At("large"))->size, Far + 1);
}

TEST_F(FileTest, TellsOfAFullDisk)
{
    File full(u"\\dev\\full", Access::Write);
    EXPECT_EQ(tests::ErrorOf([&] { full.Write("x", 1); }), ENOSPC);
}

TEST_F(FileTest, HandlesPathsOfAnyLength)
{
    std::u16string folder = At("");
    for (int depth = 0; depth < 5; ++depth)
    {
        folder += std::u16string(100, u'd') + u'\\';
        CreateFolder(folder);
    }
    File(folder + u"file", Access::CreateNew).Write("x", 1);
    EXPECT_EQ(ListFolder(folder).front().name, u"file");
    EXPECT_EQ(GetFileStatus(folder + u"FILE")->size, 1u);
}

TEST_F(FileTest, ListsAFolderByName)
{
    fs::create_directory(m_path / "folder");
    for (const char* name : {"b", "B", "M\xFCller", "back\\slash"})
        tests::WriteBytes(m_path / name, "");
    fs::create_symlink("folder", m_path / "to folder");
    fs::create_symlink("missing", m_path / "to nothing");

    const struct
    {
        std::u16string_view name;
        bool isFolder;
        bool isLink;
    } expected[] = {
        {u"B", false, false},
        {u"M\u00FCller", false, false},
        {u"b", false, false},
        {u"folder", true, false},
        {u"to folder", true, true},
        {u"to nothing", false, true},
    };
    const std::vector<FolderEntry> entries = ListFolder(At(""));
    ASSERT_EQ(entries.size(), std::size(expected));
    for (std::size_t index = 0; index < entries.size(); ++index)
    {
        EXPECT_EQ(entries[index].name, expected[index].name);
        EXPECT_EQ(entries[index].isFolder, expected[index].isFolder) << index;
        EXPECT_EQ(entries[index].isLink, expected[index].isLink) << index;
    }
    EXPECT_EQ(tests::ErrorOf([&] { (void)ListFolder(At("b")); }), ENOTDIR);
}

TEST_F(FileTest, TellsKindSizeAndTimes)
{
    tests::WriteBytes(m_path / "file", "123");
    fs::create_symlink("file", m_path / "link");
    const timespec times[] = {{1000, 0}, {2000, 0}};
    utimensat(AT_FDCWD, (m_path / "file").c_str(), times, 0);

    const std::optional<FileStatus> status = GetFileStatus(At("link"));
    ASSERT_TRUE(status);
    EXPECT_EQ(status->kind, FileStatus::Kind::File);
    EXPECT_EQ(status->size, 3u);
    EXPECT_EQ(status->modificationTime, 2000);
    EXPECT_EQ(GetModificationTime(At("file")), 2000);

    EXPECT_EQ(GetFileStatus(At(""))->kind, FileStatus::Kind::Folder);
    EXPECT_EQ(GetFileStatus(u"\\dev\\null")->kind, FileStatus::Kind::Other);
    EXPECT_FALSE(GetFileStatus(At("missing")));
    EXPECT_EQ(tests::ErrorOf([&] { (void)GetModificationTime(At("missing")); }), ENOENT);
}

TEST_F(FileTest, DeletesLinksInsteadOfTheirTargets)
{
    fs::create_directory(m_path / "folder");
    tests::WriteBytes(m_path / "folder/file", "");
    fs::create_symlink("folder", m_path / "link");
    DeleteFile(At("link"));
    EXPECT_TRUE(fs::exists(m_path / "folder/file"));
    EXPECT_FALSE(fs::exists(fs::symlink_status(m_path / "link")));
}

TEST_F(FileTest, CopiesContentAndPermissionsOfNewFiles)
{
    const std::string content(3 << 20, 'x');
    tests::WriteBytes(m_path / "source", content);
    tests::WriteBytes(m_path / "old", "old");
    fs::permissions(m_path / "source", fs::perms(0700));
    fs::permissions(m_path / "old", fs::perms(0640));
    fs::create_hard_link(m_path / "source", m_path / "same");

    fs::create_symlink("nowhere", m_path / "link");

    for (const char* taken : {"old", "link"})
        EXPECT_EQ(tests::ErrorOf([&] { CopyFile(At("source"), At(taken), true); }), EEXIST) << taken;
    EXPECT_EQ(tests::ReadBytes(m_path / "old"), "old");
    EXPECT_EQ(tests::ErrorOf([&] { CopyFile(At("source"), At("same"), false); }), EINVAL);
    EXPECT_EQ(tests::ErrorOf([&] { CopyFile(u"/dev/null", At("new"), false); }), EINVAL); // others never end
    EXPECT_EQ(tests::ReadBytes(m_path / "source"), content);

    CopyFile(At("source"), At("old"), false);
    CopyFile(At("source"), At("new"), true);
    EXPECT_EQ(tests::ReadBytes(m_path / "old"), content);
    EXPECT_EQ(tests::ReadBytes(m_path / "new"), content);
    EXPECT_EQ(fs::status(m_path / "old").permissions(), fs::perms(0640));
    EXPECT_EQ(fs::status(m_path / "new").permissions(), fs::perms(0700));
}

TEST_F(FileTest, TrustsOnlyATemporaryFolderOfItsOwn)
{
    // In a process of its own, since the environment belongs to all tests.
    const fs::path cache = m_path / "cache";
    const auto findsAnother = [&](auto prepare)
    {
        const int error = tests::WaitFor(tests::Fork(
            [&]
            {
                setenv("TMPDIR", m_path.c_str(), 1);
                setenv("XDG_CACHE_HOME", cache.c_str(), 1);
                const fs::path own = ToSystemPath(GetTemporaryFolder());
                if (own.parent_path().parent_path() != m_path ||
                    (fs::status(own).permissions() & fs::perms(077)) != fs::perms::none)
                    throw std::system_error(ENOTRECOVERABLE, std::generic_category());
                prepare(own.parent_path());
                for (const auto content : {TemporaryContent::Files, TemporaryContent::Programs})
                {
                    const fs::path next = ToSystemPath(GetTemporaryFolder(content));
                    if (next != own && next.parent_path().parent_path() != cache)
                        throw std::system_error(ENOTRECOVERABLE, std::generic_category());
                }
            }));
        EXPECT_EQ(error, 0);
        return fs::remove_all(cache) != 0;
    };
    EXPECT_FALSE(findsAnother([](const fs::path&) {}));
    EXPECT_TRUE(findsAnother([](const fs::path& own) { fs::permissions(own, fs::perms(0777)); }));
    fs::remove_all(m_path / ("rovan-" + std::to_string(geteuid())));
    EXPECT_TRUE(findsAnother(
        [](const fs::path& own)
        {
            fs::rename(own, own.parent_path() / "elsewhere");
            fs::create_symlink("elsewhere", own);
        }));
    const int error = tests::WaitFor(tests::Fork(
        [&]
        {
            setenv("TMPDIR", (m_path / "missing").c_str(), 1); // starts no program, either
            setenv("XDG_CACHE_HOME", cache.c_str(), 1);
            const fs::path own = ToSystemPath(GetTemporaryFolder(TemporaryContent::Programs));
            EXPECT_EQ(own.parent_path().parent_path(), cache);
        }));
    EXPECT_EQ(error, 0);
    if (geteuid() != 0)
        return; // only root can give a folder to somebody else
    constexpr uid_t SomebodyElse = 1;
    fs::remove(m_path / "rovan-0");
    EXPECT_TRUE(findsAnother([](const fs::path& own) { (void)chown(own.c_str(), SomebodyElse, 0); }));
}

} // namespace
