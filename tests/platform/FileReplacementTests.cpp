#include <platform/FileReplacement.h>

#include <platform/path.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <csignal>
#include <cstdlib>
#include <sched.h>
#include <string>
#include <sys/mount.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <thread>

namespace
{

using namespace platform;
namespace fs = std::filesystem;

void Replace(const fs::path& target, const std::string& content)
{
    FileReplacement replacement(FromSystemPath(target.string()));
    replacement.Write(content.data(), content.size());
    replacement.Commit(FileReplacement::Durability::Process);
}

class FileReplacementTest : public testing::Test
{
protected:
    FileReplacementTest() { fs::permissions(m_path, fs::perms(0777)); } // open to the ordinary user
    ~FileReplacementTest() override
    {
        for (const fs::directory_entry& entry : fs::directory_iterator(m_path))
            if (fs::is_directory(entry.symlink_status()))
                fs::permissions(entry, fs::perms(0777)); // or its files could not be deleted
    }

    [[nodiscard]] std::size_t CountEntries() const
    {
        return static_cast<std::size_t>(std::distance(fs::directory_iterator(m_path), {}));
    }

    const tests::TemporaryFolder m_folder;
    const fs::path m_path = m_folder.Path();
};

TEST_F(FileReplacementTest, ReplacesOnCommitOnly)
{
    Replace(m_path / "file", "first");
    {
        FileReplacement replacement(FromSystemPath((m_path / "FILE").string()));
        replacement.Write("second", 6);
        EXPECT_EQ(tests::ReadBytes(m_path / "file"), "first");
    }
    EXPECT_EQ(tests::ReadBytes(m_path / "file"), "first");

    FileReplacement replacement(FromSystemPath((m_path / "FILE").string()));
    replacement.Write("3....", 5);
    replacement.GetFile().SetPosition(1);
    replacement.GetFile().Write("rd", 2);
    replacement.Commit();
    EXPECT_EQ(tests::ReadBytes(m_path / "file"), "3rd..");
    EXPECT_EQ(CountEntries(), 1u);
}

TEST_F(FileReplacementTest, KeepsLinksAndPermissions)
{
    fs::create_directory(m_path / "real");
    tests::WriteBytes(m_path / "real/file", "old");
    fs::permissions(m_path / "real/file", fs::perms(0640));
    fs::create_symlink("real/file", m_path / "link");
    fs::create_symlink("real/later", m_path / "link to nothing");

    Replace(m_path / "link", "new");
    Replace(m_path / "link to nothing", "created");
    EXPECT_TRUE(fs::is_symlink(m_path / "link"));
    EXPECT_TRUE(fs::is_symlink(m_path / "link to nothing"));
    EXPECT_EQ(tests::ReadBytes(m_path / "real/file"), "new");
    EXPECT_EQ(tests::ReadBytes(m_path / "real/later"), "created");
    EXPECT_EQ(fs::status(m_path / "real/file").permissions(), fs::perms(0640));
}

TEST_F(FileReplacementTest, RefusesWhatTheUserMayNotReplace)
{
    fs::create_directory(m_path / "folder");
    fs::create_directory(m_path / "closed");
    fs::create_symlink("circle", m_path / "circle");
    tests::WriteBytes(m_path / "read-only", "old");
    fs::permissions(m_path / "read-only", fs::perms(0444));

    const struct
    {
        const char* name;
        int error;
    } cases[] = {
        {"folder", EISDIR},    {"missing/file", ENOENT}, {"read-only/file", ENOTDIR},
        {"read-only", EACCES}, {"closed/new", EACCES},   {"circle", ELOOP},
    };
    fs::permissions(m_path / "closed", fs::perms(0555));
    for (const auto& each : cases)
        EXPECT_EQ(tests::ErrorOfOrdinaryUser([&] { Replace(m_path / each.name, "new"); }), each.error) << each.name;
    EXPECT_EQ(tests::ReadBytes(m_path / "read-only"), "old");
    EXPECT_EQ(CountEntries(), 4u);
}

TEST_F(FileReplacementTest, WritesInPlaceWhereTheFolderTakesNoNewFile)
{
    fs::create_directory(m_path / "closed");
    for (const char* name : {"grows", "shrinks"})
    {
        tests::WriteBytes(m_path / "closed" / name, "old content");
        fs::permissions(m_path / "closed" / name, fs::perms(0666));
    }
    fs::permissions(m_path / "closed", fs::perms(0555));
    const std::string more(200'000, 'x');
    EXPECT_EQ(tests::ErrorOfOrdinaryUser(
                  [&]
                  {
                      setenv("TMPDIR", m_path.c_str(), 1);
                      Replace(m_path / "closed/grows", more);
                      Replace(m_path / "closed/shrinks", "new");
                  }),
              0);
    EXPECT_EQ(tests::ReadBytes(m_path / "closed/grows"), more);
    EXPECT_EQ(tests::ReadBytes(m_path / "closed/shrinks"), "new");
}

/// A disk with room for one megabyte that only this process sees; without the right to mount one, no file of this
/// process may become larger.
void MeetFullDisk(const fs::path& folder)
{
    const bool isFull = unshare(CLONE_NEWNS) == 0 && mount("", "/", "", MS_REC | MS_PRIVATE, nullptr) == 0 &&
                        mount("tmpfs", folder.c_str(), "tmpfs", 0, "size=1m,mode=777") == 0;
    if (isFull)
        return;
    const rlimit limit = {1 << 20, 1 << 20};
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, SIG_IGN);
}

TEST_F(FileReplacementTest, LeavesTheOldFileOnAFullDisk)
{
    const fs::path disk = m_path / "disk";
    fs::create_directory(disk);
    const std::string old(600'000, 'o');
    const std::string tooLarge(1'500'000, 'n');
    const auto isFull = testing::AnyOf(ENOSPC, EFBIG);
    const pid_t child = tests::Fork(
        [&]
        {
            MeetFullDisk(disk);
            tests::WriteBytes(disk / "file", old);
            fs::permissions(disk / "file", fs::perms(0666));
            EXPECT_THAT(tests::ErrorOf([&] { Replace(disk / "file", tooLarge); }), isFull);

            fs::permissions(disk, fs::perms(0555)); // now in place
            setenv("TMPDIR", m_path.c_str(), 1);
            EXPECT_THAT(tests::ErrorOfOrdinaryUser([&] { Replace(disk / "file", tooLarge); }), isFull);

            EXPECT_EQ(tests::ReadBytes(disk / "file"), old);
            EXPECT_EQ(std::distance(fs::directory_iterator(disk), {}), 1);
        });
    EXPECT_EQ(tests::WaitFor(child), 0);
}

TEST_F(FileReplacementTest, IsWholeWheneverTheProcessIsKilled)
{
    constexpr std::size_t Size = 300'000;
    const fs::path file = m_path / "file";
    tests::WriteBytes(file, std::string(Size, 'a'));
    for (int delay = 0; delay < 20; ++delay)
    {
        const pid_t writer = tests::Fork(
            [&]
            {
                for (char letter = 'b';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1))
                    Replace(file, std::string(Size, letter));
            });
        std::this_thread::sleep_for(std::chrono::microseconds(500 + 300 * delay));
        kill(writer, SIGKILL);
        EXPECT_EQ(tests::WaitFor(writer), -1);

        const std::string content = tests::ReadBytes(file);
        ASSERT_EQ(content, std::string(Size, content.at(0)));
    }
}

} // namespace
