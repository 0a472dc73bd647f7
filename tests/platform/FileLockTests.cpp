/*
 * Lets threads, processes and nested attempts compete for the lock of one file and checks who gets
 * it, who is turned away and with which error. Count is the work that goes wrong without the lock:
 * it reads a number, adds one and replaces the file. Locks end with their scope, so the braces in
 * the tests decide how long each is held.
 */
#include <platform/FileLock.h>

#include <platform/FileReplacement.h>
#include <platform/path.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <string>
#include <thread>

namespace
{

using namespace platform;

/// Loses some of its steps unless it is alone with the file.
void Count(const std::filesystem::path& file, int steps)
{
    const std::u16string path = FromSystemPath(file.string());
    for (int step = 0; step < steps; ++step)
    {
        // Has to come before the reading: two that read the same number would write the same next
        // one, and a step would be lost. Declared first, it is also released last, after the
        // replacement is gone.
        const FileLock lock(path);
        const std::string next = std::to_string(std::stoi(tests::ReadBytes(file)) + 1);
        FileReplacement replacement(path);
        replacement.Write(next.data(), next.size());
        replacement.Commit(FileReplacement::Durability::Process);
    }
}

TEST(FileLock, KeepsOtherProcessesAndThreadsOut)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "count";
    // The other process comes by this link from another folder, so the lock must depend on the
    // file reached and not on the path used.
    const std::filesystem::path link = folder.Path() / "elsewhere/link";
    std::filesystem::create_directory(folder.Path() / "elsewhere");
    std::filesystem::create_symlink("../count", link);
    tests::WriteBytes(file, "0");

    constexpr int Steps = 100;
    // Forks before the thread is started, since a child gets a copy of the calling thread only.
    const pid_t other = tests::Fork([&] { Count(link, Steps); });
    std::thread thread([&] { Count(file, Steps); });
    Count(file, Steps);
    thread.join();
    EXPECT_EQ(tests::WaitFor(other), 0);
    EXPECT_EQ(tests::ReadBytes(file), std::to_string(3 * Steps));
}

TEST(FileLock, NeedsTheFolderButNotTheFile)
{
    const tests::TemporaryFolder folder;
    const std::u16string path = FromSystemPath((folder.Path() / "missing").string());
    EXPECT_EQ(tests::ErrorOf([&] { const FileLock lock(path); }), 0);
    EXPECT_EQ(tests::ErrorOf([&] { const FileLock lock(path + u"\\file"); }), ENOENT);

    std::filesystem::permissions(folder.Path(), std::filesystem::perms(0333)); // files can be written, not listed
    EXPECT_EQ(tests::ErrorOfOrdinaryUser([&] { const FileLock lock(path); }), 0);
    // Gives back the right to list the folder, which deleting its content needs.
    std::filesystem::permissions(folder.Path(), std::filesystem::perms(0700));
}

TEST(FileLock, GivesUpOnThoseWhoKeepItForLong)
{
    using namespace std::chrono_literals;
    const tests::TemporaryFolder folder;
    const std::u16string path = FromSystemPath((folder.Path() / "file").string());
    const auto lock = [&path](std::chrono::milliseconds patience)
    { return tests::ErrorOf([&] { const FileLock lock(path, patience); }); };
    {
        const FileLock kept(path);
        // The holder is this very thread, so a lock must also exclude others in its own process.
        EXPECT_EQ(lock(100ms), EBUSY);
        const auto start = std::chrono::steady_clock::now();
        // The wait before was in vain and the lock is still held, so this attempt must give up
        // before its full patience has passed.
        EXPECT_EQ(lock(FileLock::Patience), EBUSY);
        EXPECT_LT(std::chrono::steady_clock::now() - start, FileLock::Patience);
    }
    // Once the lock is free, no waiting is needed and the earlier failures do not count.
    EXPECT_EQ(lock(0ms), 0);
}

TEST(FileLock, EndsThoughAProcessWasSplitOffMeanwhile)
{
    const tests::TemporaryFolder folder;
    const std::u16string path = FromSystemPath((folder.Path() / "file").string());
    pid_t other = -1;
    {
        const FileLock lock(path);
        // The child inherits the open files of the parent and keeps them until it is killed. A
        // lock tied to an open file, as with flock(), would last as long as the child if the
        // parent merely closed its own descriptor.
        other = tests::Fork([] { pause(); });
    }
    EXPECT_EQ(tests::ErrorOf([&] { const FileLock lock(path, std::chrono::milliseconds(100)); }), 0);
    kill(other, SIGKILL);
    tests::WaitFor(other);
}

} // namespace
