#include <misc/pack/vxGUISEExe.h>

#include <misc/pack/ExtractorParameters.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/ScreenUser.h>
#include <tests/support/TemporaryFolder.h>
#include <tests/support/VirtualScreen.h>

#include <gmock/gmock.h>

#include <X11/keysym.h>
#include <array>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <future>
#include <sstream>
#include <thread>

#include <sys/prctl.h>
#include <sys/wait.h>

namespace
{

namespace fs = std::filesystem;
using pack::vxGUISEExe;

struct Outcome
{
    int code;
    std::string output;
};

/// Runs a command of the shell that knows nothing of this process but its screen.
Outcome RunAlone(const std::string& command)
{
    const std::string alone = "env -i DISPLAY=\"$DISPLAY\" " + command + " 2>&1";
    std::FILE* const pipe = popen(alone.c_str(), "r");
    std::string output;
    std::array<char, 1000> block;
    while (const std::size_t count = std::fread(block.data(), 1, block.size(), pipe))
        output.append(block.data(), count);
    const int status = pclose(pipe);
    return {WEXITSTATUS(status), output};
}

class SelfExtractingProgram : public testing::Test
{
protected:
    /// A file to pack.
    void Add(const std::string& name, const std::string& content, vxGUISEExe& program) const
    {
        const fs::path path = m_folder.Path() / std::to_string(program.GetFiles().size());
        tests::WriteBytes(path, content);
        program.AddFile(path.string(), name);
    }

    /// A program that extracts and starts this script.
    void Write(const std::string& script, std::uint32_t number = 0) const
    {
        vxGUISEExe program(m_program.string());
        program.SetNumber(number);
        program.SetFlag(true);
        program.SetText8(u"start");
        program.SetText9(u"-machDef \"my machine.xml\" ");
        Add("start", "#!/bin/sh\n" + script, program);
        program.CreateStub(true, true);
    }

    const tests::TemporaryFolder m_folder;
    const fs::path m_place = m_folder.Path() / "M\u00FCller & S\u00F6hne";
    const fs::path m_program = m_place / "a demo.exe";
    const std::string m_quotedProgram = "'" + m_program.string() + "'";

    void SetUp() override { fs::create_directory(m_place); }
};

TEST_F(SelfExtractingProgram, LeavesTheFilesAsTheyWerePacked)
{
    const std::string large(5'000'000, 'x');
    vxGUISEExe program(m_program.string());
    Add("machine.xml", "<machine/>", program);
    Add("Gr\u00F6\u00DFe.txt", large, program);
    Add("MACHINE.xml", "another", program);
    Add("machine.xml", "too late", program);
    Add("parameters.bin", "would take the place of the program's own", program);
    program.CreateStub(true, false);
    EXPECT_EQ(fs::file_size(m_program), 3'154'944);
    program.CreateStub(false, true);

    const fs::path target = m_place / "new folder" / "files";
    EXPECT_EQ(RunAlone(m_quotedProgram + " '" + target.string() + "'").output, "");
    EXPECT_EQ(tests::ReadBytes(target / "machine.xml"), "<machine/>");
    EXPECT_EQ(tests::ReadBytes(target / "MACHINE.xml"), "another");
    EXPECT_TRUE(tests::ReadBytes(target / "Gr\u00F6\u00DFe.txt") == large);
    EXPECT_EQ(std::distance(fs::directory_iterator(target), {}), 3);
}

TEST_F(SelfExtractingProgram, WritesNothingOutsideItsFolder)
{
    const fs::path target = m_place / "files";
    fs::create_directories(target / "own");
    fs::create_directory_symlink("..", target / "link");
    fs::create_symlink("../missing", target / "dead");
    fs::create_directory_symlink("own", target / "sound");
    const struct
    {
        std::string name;
        const char* written; ///< below the target; null when it is refused
    } cases[] = {
        {"..\\evil", nullptr},
        {"a\\..\\..\\evil", nullptr},
        {"a/../../evil", nullptr},
        {"link\\evil", nullptr},
        {"dead", nullptr},
        {"..evil", "..evil"},
        {"own\\..\\inside", "inside"},
        {"sound\\file", "own/file"},
    };
    for (const auto& [name, written] : cases)
    {
        SCOPED_TRACE(name);
        vxGUISEExe program(m_program.string());
        Add(name, "content", program);
        program.CreateStub(true, true);
        const Outcome outcome = RunAlone(m_quotedProgram + " '" + target.string() + "'");
        EXPECT_EQ(outcome.code, written == nullptr ? 1 : 0) << outcome.output;
        EXPECT_TRUE(written == nullptr || tests::ReadBytes(target / written) == "content");
    }
    EXPECT_FALSE(fs::exists(m_place / "evil"));
    EXPECT_FALSE(fs::exists(m_place / "missing"));
}

TEST_F(SelfExtractingProgram, TakesAnyNameThatTheDiskTakes)
{
    const std::string longest(255, 'x');
    vxGUISEExe program(m_program.string());
    Add(longest, "content", program);
    program.CreateStub(true, true);
    EXPECT_EQ(RunAlone(m_quotedProgram + " '" + m_place.string() + "'").output, "");
    EXPECT_EQ(tests::ReadBytes(m_place / longest), "content");
}

TEST_F(SelfExtractingProgram, CanRunSeveralTimesAtOnce)
{
    const std::string content(50'000'000, 'x');
    vxGUISEExe program(m_program.string());
    Add("large", content, program);
    program.CreateStub(true, true);
    const std::string extract = "\"$0\" \"$1\" & ";
    const std::string command = "sh -c '" + extract + extract + extract + "wait' " + m_quotedProgram;
    EXPECT_EQ(RunAlone(command + " '" + m_place.string() + "'").output, "");
    EXPECT_TRUE(tests::ReadBytes(m_place / "large") == content);
}

TEST_F(SelfExtractingProgram, StartsWhatItHasExtracted)
{
    const std::string extract = "cd '" + m_place.string() + "' && env './a demo.exe' files";
    const struct
    {
        std::string script;
        Outcome expected;
    } cases[] = {
        {"printf '%s|' \"$@\"; ls", {0, "-machDef|my machine.xml|start\n"}},
        {"exit 3", {1, "Simulator process exited with code: 3\n"}},
        {"exit 127", {1, "The simulator could not be loaded due to missing dependencies.\n"}},
    };
    for (const auto& [script, expected] : cases)
    {
        SCOPED_TRACE(script);
        Write(script);
        const Outcome outcome = RunAlone("sh -c \"" + extract + "\"");
        EXPECT_EQ(outcome.output, expected.output);
        EXPECT_EQ(outcome.code, expected.code);
    }
}

TEST_F(SelfExtractingProgram, GoesWithThePresentationThatItShows)
{
    struct Shown
    {
        pid_t extractor = 0;
        pid_t presentation = 0;
        fs::path folder;
    };
    const fs::path told = m_place / "told";
    Write("echo $$ \"$(dirname \"$0\")\" > '" + told.string() + ".new'; mv '" + told.string() + ".new' '" +
              told.string() + "'; exec sleep 100",
          pack::ExtractorParameters::Presentation);
    const auto show = [&]
    {
        fs::remove(told);
        Shown shown;
        shown.extractor = tests::Fork(
            [this]
            {
                setenv("TMPDIR", m_folder.Path().c_str(), 1);
                execl(m_program.c_str(), m_program.c_str(), nullptr);
            });
        while (!fs::exists(told) && waitpid(shown.extractor, nullptr, WNOHANG) == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        std::istringstream(tests::ReadBytes(told)) >> shown.presentation >> shown.folder;
        EXPECT_TRUE(fs::exists(shown.folder / "start"));
        return shown;
    };
    const auto end = [](pid_t process, int signal)
    {
        kill(process, signal);
        return tests::WaitFor(process);
    };
    prctl(PR_SET_CHILD_SUBREAPER, 1); // so that the end of those can be waited for whose extractor is gone

    const Shown closed = show();
    EXPECT_EQ(end(closed.extractor, SIGTERM), 128 + SIGTERM);
    EXPECT_NE(kill(closed.presentation, 0), 0);
    EXPECT_FALSE(fs::exists(closed.folder));

    const Shown orphan = show();
    end(orphan.extractor, SIGKILL);
    end(show().extractor, SIGTERM);
    EXPECT_TRUE(fs::exists(orphan.folder / "start")) << "somebody still looks at it";
    end(orphan.presentation, SIGTERM);
    end(show().extractor, SIGTERM);
    EXPECT_FALSE(fs::exists(orphan.folder));
    prctl(PR_SET_CHILD_SUBREAPER, 0);
}

TEST_F(SelfExtractingProgram, TellsWhyItFails)
{
    Write("echo started");
    const auto expectFailure = [this](const std::string& folder, const std::string& text)
    {
        const Outcome outcome = RunAlone(m_quotedProgram + " '" + (m_place / folder).string() + "'");
        EXPECT_EQ(outcome.code, 1);
        EXPECT_THAT(outcome.output, testing::StartsWith(text));
    };
    tests::WriteBytes(m_place / "file", "");
    expectFailure("file", "Failed to create extraction folder\n");

    {
        const tests::FullDisk disk(5);
        expectFailure("files", "Failed to decompress data\nstart: File too large");
    }
    EXPECT_TRUE(fs::is_empty(m_place / "files"));

    std::string bytes = tests::ReadBytes(m_program);
    bytes[vxGUISEExe::ImageSize + 20] ^= 1;
    tests::WriteBytes(m_program, bytes);
    expectFailure("files", "Failed to decompress data\nstart: ");
    EXPECT_TRUE(fs::is_empty(m_place / "files"));

    bytes.pop_back();
    tests::WriteBytes(m_program, bytes);
    expectFailure("files", "Corrupt archive parameters\n");
}

TEST_F(SelfExtractingProgram, AsksForTheFolder)
{
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    Write("echo started");
    fs::create_directories(m_place / "first");
    fs::create_directories(m_place / "\u00FCbrige");

    tests::ScreenUser user;
    auto outcome = std::async(std::launch::async, [this] { return RunAlone(m_quotedProgram); });
    user.WaitForWindow();
    EXPECT_EQ(user.GetCaption(), "Presentation");
    for (const auto key : {XK_Down, XK_Down, XK_Right, XK_Return})
        user.Press(key);
    EXPECT_EQ(outcome.get().output, "started\n");
    EXPECT_TRUE(fs::exists(m_place / "\u00FCbrige" / "a demo-files" / "start"));

    user.WaitForEmptyScreen();
    outcome = std::async(std::launch::async, [this] { return RunAlone(m_quotedProgram); });
    user.WaitForWindow();
    user.Press(XK_Escape);
    EXPECT_EQ(outcome.get().output, "");
}

TEST(vxGUISEExe, StoresItsParametersInAFixedOrder)
{
    vxGUISEExe program(u"");
    EXPECT_EQ(program.SerializeParameters(), "0MRP" + std::string(45, '\0'));

    program = vxGUISEExe(u"exe");
    program.SetNumber(3);
    program.SetFlag(true);
    program.SetText1(u"1");
    program.SetText2(u"2");
    program.SetText3(u"3");
    program.SetText4(u"4");
    program.SetText5(u"5");
    program.SetText6(u"6");
    program.SetText7(u"7");
    program.SetText8(u"8");
    program.SetText9(u"9");
    std::string bytes("0MRP\x03\0\0\0\x01", 9);
    for (const std::string text : {"1", "2", "3", "4", "5", "6", "7", "exe", "8", "9"})
    {
        bytes += static_cast<char>(text.size()) + std::string(3, '\0');
        for (const char character : text)
            bytes += character + std::string(1, '\0');
    }
    EXPECT_EQ(program.SerializeParameters(), bytes);
}

TEST(vxGUISEExe, AppendsOnlyToAProgramThatIsThere)
{
    const tests::TemporaryFolder folder;
    const vxGUISEExe program((folder.Path() / "missing").string());
    EXPECT_THAT([&] { program.CreateStub(false, true); },
                tests::Raises(0, u"pack::vxGUISEExe::CreateStub: Failed to create file"));
}

} // namespace
