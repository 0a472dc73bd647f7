/*
 * Starts real system programs and looks at what reaches them and what comes back. RunProgram waits
 * and returns the exit code, with 128 plus the number for a signal, while StartProgram does not
 * wait. A program that can't be started shows up as an error number, which tests::ErrorOf
 * collects. Scripts leave their findings in a file of the working folder or in their exit code.
 */
#include <platform/process.h>

#include <platform/path.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <csignal>
#include <fcntl.h>
#include <thread>

/// Stands for a host that works with OpenMP.
extern "C" int omp_get_thread_num()
{
    return 3;
}

namespace
{

using namespace platform;

TEST(process, HandsArgumentsOverAsTheyAre)
{
    const tests::TemporaryFolder folder;
    // printf repeats its format for each argument, so the angle brackets show where one ends, even
    // an empty one. The "sh" after the script becomes $0 and is not printed.
    const std::string script = "printf '<%s>' \"$@\" > out; exit 7";
    const std::optional<int> code = RunProgram(u"sh",
                                               {"-c", script, "sh", "a b", "", "\"'", "$HOME;*\\", "\xC3\xBC\xFC"},
                                               FromSystemPath(folder.Path().string()));
    EXPECT_EQ(code, 7);
    EXPECT_EQ(tests::ReadBytes(folder.Path() / "out"), "<a b><><\"'><$HOME;*\\><\xC3\xBC\xFC>");
    // SIGKILL is 9, so 137 is expected. The path also has to be found in another case, as /bin/sh.
    EXPECT_EQ(RunProgram(u"\\bin\\SH", {"-c", "kill -9 $$"}), 128 + SIGKILL);
}

TEST(process, TellsWhenAProgramCantBeStarted)
{
    const tests::TemporaryFolder folder;
    const std::u16string path = FromSystemPath(folder.Path().string());
    tests::WriteBytes(folder.Path() / "text", "exit 0");

    // A missing program and a missing working folder give the same error, while a file that is
    // there but not executable gives EACCES.
    const struct
    {
        std::u16string program;
        std::u16string workingFolder;
        int error;
    } cases[] = {
        {u"", u"", ENOENT},
        {path + u"\\missing", u"", ENOENT},
        {path + u"\\text", u"", EACCES},
        {u"true", path + u"\\missing", ENOENT},
    };
    for (const auto& each : cases)
    {
        EXPECT_EQ(tests::ErrorOf([&] { StartProgram(each.program, {}, each.workingFolder); }), each.error);
        EXPECT_EQ(tests::ErrorOf([&] { RunProgram(each.program, {}, each.workingFolder); }), each.error);
    }
}

TEST(process, FindsAProgramFromHereInsteadOfTheWorkingFolder)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path old = std::filesystem::current_path();
    std::filesystem::create_symlink("/bin/true", folder.Path() / "tool");
    std::filesystem::current_path(folder.Path());
    // The relative program path counts from the current folder, although the program itself is to
    // run in the root, where there is no such tool.
    EXPECT_EQ(tests::ErrorOf([] { EXPECT_EQ(RunProgram(u".\\tool", {}, u"\\"), 0); }), 0);
    std::filesystem::current_path(old);
}

TEST(process, KeepsItsOpenFilesToItself)
{
    const int descriptor = open("/dev/null", O_RDONLY); // without O_CLOEXEC, as a host might
    // $$ is the shell's own process, so the test succeeds only if the descriptor was not
    // inherited.
    const std::string isClosed = "test ! -e /proc/$$/fd/" + std::to_string(descriptor);
    EXPECT_EQ(RunProgram(u"sh", {"-c", isClosed}), 0);
    close(descriptor);
}

TEST(process, RunsProgramsForAHostThatIgnoresTheirEnd)
{
    const pid_t host = tests::Fork(
        []
        {
            // With SIGCHLD ignored the system discards the exit status of children, so RunProgram
            // can only answer nullopt. The fork keeps these settings away from the other tests.
            std::signal(SIGCHLD, SIG_IGN);
            // An ignored signal stays ignored in a started program unless it is reset. Then yes
            // would see a write error instead of ending by SIGPIPE, with 141.
            std::signal(SIGPIPE, SIG_IGN);
            const tests::TemporaryFolder folder;
            // A program that met a closed pipe tells by its exit code whether the signal has ended it.
            const std::string script = "bash -c 'yes | true; echo ${PIPESTATUS[0]} > out'";
            EXPECT_EQ(RunProgram(u"sh", {"-c", script}, FromSystemPath(folder.Path().string())), std::nullopt);
            EXPECT_EQ(tests::ReadBytes(folder.Path() / "out"), std::to_string(128 + SIGPIPE) + '\n');
        });
    EXPECT_EQ(tests::WaitFor(host), 0);
}

TEST(process, LeavesNothingBehindWhenNobodyWaits)
{
    StartProgram(u"true", {});
    bool hasChild = true;
    for (int attempt = 0; hasChild && attempt < 1000; ++attempt)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        siginfo_t info;
        // waitid succeeds as long as a child exists, running or ended, and WNOWAIT leaves an ended
        // one in place. So the loop ends early only once someone else has collected it, and gives
        // up after about ten seconds.
        hasChild = waitid(P_ALL, 0, &info, WEXITED | WNOHANG | WNOWAIT) == 0;
    }
    EXPECT_FALSE(hasChild);
}

TEST(process, NumbersItsThreads)
{
    std::uint32_t other = 0;
    std::thread([&other] { other = GetThreadIdentifier(); }).join();
    EXPECT_NE(GetThreadIdentifier(), other);
    EXPECT_EQ(GetParallelThreadNumber(), 3);
}

} // namespace
