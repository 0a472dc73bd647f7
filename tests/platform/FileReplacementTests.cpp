/*
 * Replaces real files in a temporary folder and looks at content, permissions and the number of
 * entries, which would reveal a leftover. Replace goes the whole way from opening to commit, and
 * the tests that need a moment in between use FileReplacement directly. Whatever cannot be undone,
 * such as a system call filter, a full disk or death by a signal, happens in a forked child, whose
 * result the parent checks: 0 for a good end, -1 for a killed one. Where permissions decide, an
 * ordinary user does the work, because root is not held back by them.
 */
#include <platform/FileReplacement.h>

#include <platform/path.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <csignal>
#include <cstddef>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sched.h>
#include <span>
#include <string>
#include <sys/mount.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/xattr.h>
#include <thread>
#include <vector>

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
    // Runs before the members are destroyed, so the folders are open again when m_folder deletes
    // them. It asks for the status of the link itself, so that a link to a folder is not followed.
    ~FileReplacementTest() override
    {
        for (const fs::directory_entry& entry : fs::directory_iterator(m_path))
            if (fs::is_directory(entry.symlink_status()))
                fs::permissions(entry, fs::perms(0777)); // or its files could not be deleted
    }

    // Counts every name in the folder, hidden ones too. A file without a name does not show up
    // here.
    [[nodiscard]] std::size_t CountEntries() const
    {
        return static_cast<std::size_t>(std::distance(fs::directory_iterator(m_path), {}));
    }

    const tests::TemporaryFolder m_folder;
    // Must be declared after m_folder, from which it is initialised.
    const fs::path m_path = m_folder.Path();
};

TEST_F(FileReplacementTest, ReplacesOnCommitOnly)
{
    Replace(m_path / "file", "first");
    {
        // Spelled differently from the file on disk, which must be found all the same. Without a
        // commit, the end of the scope throws the new content away.
        FileReplacement replacement(FromSystemPath((m_path / "FILE").string()));
        replacement.Write("second", 6);
        EXPECT_EQ(tests::ReadBytes(m_path / "file"), "first");
    }
    EXPECT_EQ(tests::ReadBytes(m_path / "file"), "first");

    FileReplacement replacement(FromSystemPath((m_path / "FILE").string()));
    replacement.Write("3....", 5);
    // Writing goes on at position 1, so "rd" covers two of the dots: "3...." becomes "3rd..".
    replacement.GetFile().SetPosition(1);
    replacement.GetFile().Write("rd", 2);
    replacement.Commit();
    EXPECT_EQ(tests::ReadBytes(m_path / "file"), "3rd..");
    // One entry: neither a temporary file nor a second one called "FILE" has stayed.
    EXPECT_EQ(CountEntries(), 1u);
}

TEST_F(FileReplacementTest, KeepsLinksAndPermissions)
{
    fs::create_directory(m_path / "real");
    tests::WriteBytes(m_path / "real/file", "old");
    fs::permissions(m_path / "real/file", fs::perms(0640));
    fs::create_symlink("real/file", m_path / "link");
    // Leads to a file that does not exist yet; replacing must create it where the link points and
    // leave the link alone.
    fs::create_symlink("real/later", m_path / "link to nothing");

    Replace(m_path / "link", "new");
    Replace(m_path / "link to nothing", "created");
    EXPECT_TRUE(fs::is_symlink(m_path / "link"));
    EXPECT_TRUE(fs::is_symlink(m_path / "link to nothing"));
    EXPECT_EQ(tests::ReadBytes(m_path / "real/file"), "new");
    EXPECT_EQ(tests::ReadBytes(m_path / "real/later"), "created");
    // The new file has to take over the mode of the old one, not the one that new files usually
    // get.
    EXPECT_EQ(fs::status(m_path / "real/file").permissions(), fs::perms(0640));
}

TEST_F(FileReplacementTest, GivesAFileTheNameOfAnother)
{
    const auto replace = [&](const char* target, const char* source = "new")
    { return ReplaceByLink(FromSystemPath((m_path / source).string()), FromSystemPath((m_path / target).string())); };
    tests::WriteBytes(m_path / "new", "new");
    tests::WriteBytes(m_path / "old", "old");
    tests::WriteBytes(m_path / "shared", "shared");
    fs::permissions(m_path / "old", fs::perms(0640));
    fs::create_symlink("shared", m_path / "link");
    fs::create_symlink("old", m_path / "way to old");
    EXPECT_TRUE(replace("old"));
    // Repeated on purpose. rename() does nothing when both names already belong to the same file,
    // and then leaves both, so a temporary link could stay behind here; the count at the end would
    // show it.
    EXPECT_TRUE(replace("old"));
    EXPECT_EQ(fs::status(m_path / "old").permissions(), fs::perms(0640));
    // Here the link itself is replaced and not what it leads to, so "shared" keeps its content.
    EXPECT_TRUE(replace("link"));
    // There has to be a file to replace; a missing target is reported by false and not created.
    EXPECT_FALSE(replace("none"));
    // The source is a link to the target. If the link itself took the name "old", it would point
    // to itself and the content would be lost.
    EXPECT_TRUE(replace("old", "way to old"));
    fs::remove(m_path / "new");
    fs::remove(m_path / "way to old");
    EXPECT_EQ(tests::ReadBytes(m_path / "old"), "new");
    EXPECT_EQ(tests::ReadBytes(m_path / "link"), "new");
    EXPECT_EQ(tests::ReadBytes(m_path / "shared"), "shared");
    // "old", "shared" and "link" are left of five names after two were removed.
    EXPECT_EQ(CountEntries(), 3u);
}

TEST_F(FileReplacementTest, KeepsTheRightsOfSingleUsers)
{
    constexpr const char* Name = "system.posix_acl_access";
    // Version 2; owner rw, user 1 rw, group r, at most rw, others nothing.
    const struct
    {
        // Passed to the system as raw bytes, so there may be no padding: 4 bytes and five entries
        // of 8 make 44.
        std::uint32_t version = 2;
        struct
        {
            std::uint16_t tag, rights;
            std::uint32_t user;
        } entries[5] = {{1, 6, ~0u}, {2, 6, 1}, {4, 4, ~0u}, {16, 6, ~0u}, {32, 0, ~0u}};
    } list;
    tests::WriteBytes(m_path / "file", "old");
    if (setxattr((m_path / "file").c_str(), Name, &list, sizeof list, 0) != 0)
        GTEST_SKIP() << "this file system knows none";
    Replace(m_path / "file", "new");

    // The list is compared byte by byte, so a right that was dropped or merely rounded to the
    // plain mode shows up.
    std::string kept(sizeof list, '\0');
    EXPECT_EQ(getxattr((m_path / "file").c_str(), Name, kept.data(), kept.size()), static_cast<ssize_t>(sizeof list));
    EXPECT_EQ(kept, std::string(reinterpret_cast<const char*>(&list), sizeof list));
}

TEST_F(FileReplacementTest, WritesIntoAPipeThatALinkLeadsTo)
{
    int ends[2] = {};
    ASSERT_EQ(pipe(ends), 0);
    // The name is a link to the open pipe. A pipe cannot be exchanged for a new file, so the text
    // has to go into it.
    Replace("/dev/fd/" + std::to_string(ends[1]), "text");
    // Filled with zeros, so that the four characters read are followed by the end of the string.
    char read[8] = {};
    EXPECT_EQ(::read(ends[0], read, sizeof read), 4);
    EXPECT_STREQ(read, "text");
    close(ends[0]);
    close(ends[1]);
}

TEST_F(FileReplacementTest, FollowsNoLinkOfAStranger)
{
    int isProtected = 0;
    // Stays 0 if the file cannot be read, and the test is skipped then, too.
    std::ifstream("/proc/sys/fs/protected_symlinks") >> isProtected;
    if (isProtected == 0 || geteuid() != 0)
        GTEST_SKIP() << "needs root, and a system that protects its users from such links";
    constexpr uid_t Stranger = 1;
    fs::create_directory(m_path / "common");
    // Writable by all and sticky: in such a folder the system follows a link only for its owner,
    // or if the link belongs to the owner of the folder. This one belongs to neither.
    fs::permissions(m_path / "common", fs::perms(01777));
    tests::WriteBytes(m_path / "own", "old");
    fs::create_symlink("../own", m_path / "common/report");
    ASSERT_EQ(lchown((m_path / "common/report").c_str(), Stranger, Stranger), 0);
    // Code that resolves links itself, by reading them, does not meet this rule of the system by
    // itself, hence the check for the same error.
    EXPECT_EQ(tests::ErrorOf([&] { Replace(m_path / "common/report", "new"); }), EACCES);
    EXPECT_EQ(tests::ReadBytes(m_path / "own"), "old");
}

TEST_F(FileReplacementTest, KeepsAFileThatHasComeUpMeanwhile)
{
    const fs::path file = m_path / "file";
    {
        FileReplacement replacement(FromSystemPath(file.string()));
        // The file appears after the replacement was begun, so a check at the beginning would not
        // notice it; the commit has to.
        tests::WriteBytes(file, "somebody else's");
        const auto commit = [&]
        { replacement.Commit(FileReplacement::Durability::Process, FileReplacement::Existing::Keep); };
        // Still within the scope: the replacement must be gone before the entries are counted.
        EXPECT_EQ(tests::ErrorOf(commit), EEXIST);
    }
    EXPECT_EQ(tests::ReadBytes(file), "somebody else's");
    EXPECT_EQ(CountEntries(), 1u);
}

// Installs a filter for system calls in the calling thread. It cannot be removed again and passes
// to threads and processes started later, so it belongs in a forked child, before any threads.
void Filter(std::span<sock_filter> program)
{
    const sock_fprog filter = {static_cast<unsigned short>(program.size()), program.data()};
    // Without the first call, the second is refused to a process that is not privileged.
    if (prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) != 0 || prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &filter) != 0)
        throw std::system_error(errno, std::generic_category(), "seccomp");
}

/// @param action of seccomp
void Answer(long systemCall, std::uint32_t action)
{
    // Loads the number of the call and compares it. If equal, the next statement returns the
    // action; otherwise one statement is skipped and the call is allowed.
    sock_filter program[] = {
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, static_cast<std::uint32_t>(systemCall), 0, 1),
        BPF_STMT(BPF_RET | BPF_K, action),
        BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
    };
    Filter(program);
}

/// From now on this process lives on a system that lacks one call.
void Refuse(long systemCall, int error)
{
    // The error travels in the lower bits of the action. The call is not carried out and fails
    // with that error.
    Answer(systemCall, SECCOMP_RET_ERRNO | static_cast<std::uint32_t>(error));
}

/// The same for files without a name.
void RefuseNamelessFiles()
{
    // Calls other than openat skip three statements and are allowed. For openat the third
    // argument, the flags, is loaded, each argument taking 8 bytes. O_TMPFILE contains the bit of
    // O_DIRECTORY, which is left out of the comparison, or else opening any folder would be
    // refused as well.
    sock_filter program[] = {
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_openat, 0, 3),
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, args) + 2 * sizeof(std::uint64_t)),
        BPF_JUMP(BPF_JMP | BPF_JSET | BPF_K, O_TMPFILE & ~O_DIRECTORY, 0, 1),
        BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | EOPNOTSUPP),
        BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
    };
    Filter(program);
}

TEST_F(FileReplacementTest, WorksOnFileSystemsThatKnowLess)
{
    const struct
    {
        const char* name;
        long systemCall;
        int error;
    } cases[] = {
        {"no name for a nameless file", SYS_linkat, EPERM},
        {"no renaming without replacing", SYS_renameat2, EINVAL},
        {"a file that is mounted by itself", SYS_rename, EBUSY},
    };
    for (const auto& each : cases)
    {
        tests::WriteBytes(m_path / "file", "old content");
        // A child for each case, since a refused call stays refused and would spoil the next case.
        const pid_t child = tests::Fork(
            [&]
            {
                Refuse(each.systemCall, each.error);
                Replace(m_path / "file", "new");
                const std::u16string file = FromSystemPath((m_path / "file").string());
                const std::u16string copy = FromSystemPath((m_path / "copy").string());
                CopyFile(file, copy, true);
                // With true, a target that exists is an error, even when the system cannot rename
                // without replacing.
                EXPECT_EQ(tests::ErrorOf([&] { CopyFile(copy, file, true); }), EEXIST);
            });
        EXPECT_EQ(tests::WaitFor(child), 0) << each.name;
        EXPECT_EQ(tests::ReadBytes(m_path / "file"), "new") << each.name;
        EXPECT_EQ(tests::ReadBytes(m_path / "copy"), "new") << each.name;
        EXPECT_EQ(CountEntries(), 2u) << each.name;
        // The next round must find no copy, or its first CopyFile would fail with EEXIST.
        fs::remove(m_path / "copy");
    }
}

TEST_F(FileReplacementTest, RefusesWhatTheUserMayNotReplace)
{
    fs::create_directory(m_path / "folder");
    fs::create_directory(m_path / "closed");
    fs::create_symlink("circle", m_path / "circle");
    tests::WriteBytes(m_path / "read-only", "old");
    fs::permissions(m_path / "read-only", fs::perms(0444));

    // The read-only file lies in a folder that anybody may write to, so a mere renaming would
    // succeed; its own permissions have to count nevertheless. "read-only/file" takes a file for a
    // folder, and "circle" is a link to itself.
    const struct
    {
        const char* name;
        int error;
    } cases[] = {
        {"folder", EISDIR},
        {"new folder/", EISDIR},
        {"missing/file", ENOENT},
        {"read-only/file", ENOTDIR},
        {"read-only", EACCES},
        {"closed/new", EACCES},
        {"circle", ELOOP},
    };
    fs::permissions(m_path / "closed", fs::perms(0555));
    for (const auto& each : cases)
        EXPECT_EQ(tests::ErrorOfOrdinaryUser([&] { Replace(m_path / each.name, "new"); }), each.error) << each.name;
    EXPECT_EQ(tests::ReadBytes(m_path / "read-only"), "old");
    // The two folders, the link and the read-only file: no failed attempt has left anything.
    EXPECT_EQ(CountEntries(), 4u);
}

TEST_F(FileReplacementTest, WritesInPlaceWhereTheFolderTakesNoNewFile)
{
    fs::create_directory(m_path / "closed");
    // Both directions matter: new content that is longer must fit, and after shorter content the
    // rest must be cut off, or "new" over "old content" would read "new content".
    for (const char* name : {"grows", "shrinks"})
    {
        tests::WriteBytes(m_path / "closed" / name, "old content");
        fs::permissions(m_path / "closed" / name, fs::perms(0666));
    }
    // Comes after the files are made. From now on no name can be added or exchanged in the folder,
    // but the files themselves stay writable.
    fs::permissions(m_path / "closed", fs::perms(0555));
    const std::string more(200'000, 'x');
    EXPECT_EQ(tests::ErrorOfOrdinaryUser(
                  [&]
                  {
                      // Offers a place for temporary files that the ordinary user may write to, as
                      // "closed" takes none.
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
    // Each step needs the one before. The mounts are made private before the new one is added,
    // because otherwise it could spread to the rest of the system.
    const bool isFull = unshare(CLONE_NEWNS) == 0 && mount("", "/", "", MS_REC | MS_PRIVATE, nullptr) == 0 &&
                        mount("tmpfs", folder.c_str(), "tmpfs", 0, "size=1m,mode=777") == 0;
    if (isFull)
        return;
    const rlimit limit = {1 << 20, 1 << 20};
    setrlimit(RLIMIT_FSIZE, &limit);
    // The signal for a file that grows too large would end the process; ignored, it lets the write
    // fail with EFBIG.
    std::signal(SIGXFSZ, SIG_IGN);
}

TEST_F(FileReplacementTest, LeavesTheOldFileOnAFullDisk)
{
    const fs::path disk = m_path / "disk";
    fs::create_directory(disk);
    // 600,000 bytes fit into the 1,048,576 of the disk, 1,500,000 do not.
    const std::string old(600'000, 'o');
    const std::string tooLarge(1'500'000, 'n');
    // ENOSPC comes from the small disk, EFBIG from the limit on file size that takes its place.
    const auto isFull = testing::AnyOf(ENOSPC, EFBIG);
    const pid_t child = tests::Fork(
        [&]
        {
            // Must come before the file is written, because a disk mounted on the folder hides
            // what was there.
            MeetFullDisk(disk);
            tests::WriteBytes(disk / "file", old);
            fs::permissions(disk / "file", fs::perms(0666));
            EXPECT_THAT(tests::ErrorOf([&] { Replace(disk / "file", tooLarge); }), isFull);

            fs::permissions(disk, fs::perms(0555)); // now in place
            // The new content can be gathered outside the full disk now, so the lack of room may
            // show only when the old file is about to be overwritten. It must still be whole after
            // that.
            setenv("TMPDIR", m_path.c_str(), 1);
            EXPECT_THAT(tests::ErrorOfOrdinaryUser([&] { Replace(disk / "file", tooLarge); }), isFull);

            EXPECT_EQ(tests::ReadBytes(disk / "file"), old);
            EXPECT_EQ(std::distance(fs::directory_iterator(disk), {}), 1);
        });
    EXPECT_EQ(tests::WaitFor(child), 0);
}

TEST_F(FileReplacementTest, LeavesNothingBehindWhenTheProcessIsKilled)
{
    // Tries out whether files without a name exist here, as the test depends on them: the system
    // drops such a file when its last user is gone.
    const int nameless = open(m_path.c_str(), O_TMPFILE | O_WRONLY, 0600);
    if (nameless < 0)
        GTEST_SKIP() << "on this file system a new file needs a name";
    close(nameless);
    const pid_t writer = tests::Fork(
        [&]
        {
            FileReplacement replacement(FromSystemPath((m_path / "file").string()));
            replacement.Write("new", 3);
            // No destructor runs after this, so nothing in the program can tidy up.
            raise(SIGKILL);
        });
    EXPECT_EQ(tests::WaitFor(writer), -1);
    EXPECT_EQ(CountEntries(), 0u);
}

TEST_F(FileReplacementTest, ClearsWhatKilledProcessesLeft)
{
    const auto replaceAndDie = [&](bool isNameless)
    {
        const pid_t writer = tests::Fork(
            [&]
            {
                if (!isNameless)
                    RefuseNamelessFiles();
                // A nameless file cannot be linked over an existing name, so it needs a temporary
                // one, too, before it is renamed. Dying at that call leaves this name behind in
                // both variants.
                Answer(SYS_rename, SECCOMP_RET_KILL_PROCESS); // the one moment at which the new file has a name
                Replace(m_path / "file", "new");
            });
        EXPECT_EQ(tests::WaitFor(writer), -1);
    };
    // Alternates so that each kind of leftover is met by a writer of the other kind.
    for (const bool isNameless : {true, false, true, false})
    {
        replaceAndDie(isNameless);
        // "file" never comes into being, so the one entry is the latest leftover; the one from the
        // round before must have been cleared.
        EXPECT_EQ(CountEntries(), 1u);
    }

    // Belongs to a process that is still alive. The replacement that follows clears the last
    // leftover but must not touch this one, which the later commit proves.
    FileReplacement unfinished(FromSystemPath((m_path / "other").string()));
    unfinished.Write("other", 5);
    Replace(m_path / "file", "whole");
    EXPECT_EQ(CountEntries(), 1u);
    unfinished.Commit();
    EXPECT_EQ(CountEntries(), 2u);
}

/// As soon as the file has its place, somebody else's may have the name that it had on the way there.
TEST_F(FileReplacementTest, DeletesNothingAfterwards)
{
    tests::WriteBytes(m_path / "new", "new");
    tests::WriteBytes(m_path / "old", "old");
    const pid_t child = tests::Fork(
        [&]
        {
            // Any call of unlink kills the child, so that WaitFor would not return 0.
            Answer(SYS_unlink, SECCOMP_RET_KILL_PROCESS);
            EXPECT_TRUE(
                ReplaceByLink(FromSystemPath((m_path / "new").string()), FromSystemPath((m_path / "old").string())));
        });
    EXPECT_EQ(tests::WaitFor(child), 0);
    EXPECT_EQ(tests::ReadBytes(m_path / "old"), "new");
}

/// Also where each of them has a name from the start, which the others must not take for a leftover.
TEST_F(FileReplacementTest, LetsManyReplaceAtATime)
{
    const pid_t child = tests::Fork(
        [&]
        {
            // Before the threads are started, because they inherit the filter from this one.
            RefuseNamelessFiles();
            std::vector<std::thread> threads;
            for (char letter = 'a'; letter < 'i'; ++letter)
                threads.emplace_back(
                    [&, letter]
                    {
                        const std::string content(1000, letter);
                        for (int count = 0; count < 50; ++count)
                        {
                            Replace(m_path / std::string(1, letter), content);
                            EXPECT_EQ(tests::ReadBytes(m_path / std::string(1, letter)), content);
                        }
                    });
            for (std::thread& thread : threads)
                thread.join();
        });
    EXPECT_EQ(tests::WaitFor(child), 0);
    // One file for each letter from a to h, and no temporary name among them.
    EXPECT_EQ(CountEntries(), 8u);
}

/// However often others do the same, the file is never written in place: then somebody could read half of it.
TEST_F(FileReplacementTest, LetsManyReplaceTheSameFile)
{
    const pid_t child = tests::Fork(
        [&]
        {
            // Writing in place needs this call to set the length, so falling back to it would
            // surface as EIO in one of the 400 replacements.
            Refuse(SYS_ftruncate, EIO); // comes in no other way
            std::vector<std::thread> threads;
            for (int count = 0; count < 8; ++count)
                threads.emplace_back(
                    [&]
                    {
                        for (int time = 0; time < 50; ++time)
                            EXPECT_EQ(tests::ErrorOf([&] { Replace(m_path / "file", "new"); }), 0);
                    });
            for (std::thread& thread : threads)
                thread.join();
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
                // Runs until it is killed. Each round writes another letter, so that content from
                // two rounds can be told apart.
                for (char letter = 'b';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1))
                    Replace(file, std::string(Size, letter));
            });
        // From 500 up to 6200 microseconds, so that the signal meets the writer at different
        // stages.
        std::this_thread::sleep_for(std::chrono::microseconds(500 + 300 * delay));
        kill(writer, SIGKILL);
        EXPECT_EQ(tests::WaitFor(writer), -1);

        const std::string content = tests::ReadBytes(file);
        // Whole means the full length and a single letter; which one does not matter, as it
        // depends on when the writer died.
        ASSERT_EQ(content, std::string(Size, content.at(0)));
    }
}

} // namespace
