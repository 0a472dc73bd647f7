/*
 * Feeds command files to the processing service and checks what it carries out. Most tests
 * register a command called note that writes down its arguments, which shows how lines are split,
 * counted and resumed. The count of commands done is passed in and out with each call, and a later
 * call on the same file goes on from there. The last two tests use the built-in commands and read
 * the result from the simulation.
 */
#include <rovan/automation/vxSimulationCommandsProcessingService.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using rovan::vxSimulationCommandsProcessingService;

/// Writes down its arguments.
class Note final : public rovan::vxSimulationCommandProcessor
{
public:
    Note(vxRovanFacade& facade, std::string& notes) : vxSimulationCommandProcessor(facade), m_notes(notes) {}

    void Execute(const misc::vxstring& arguments) override
    {
        // The note is made before the failure, so the tests can see that a failing command was
        // begun.
        m_notes += "[" + arguments.ToAscii() + "]";
        if (arguments == u"fail")
            throw misc::vxException(0, u"failed");
    }

private:
    std::string& m_notes;
};

struct CommandsTest : testing::Test
{
    // By now the members have been constructed, so the command may refer to notes although it is
    // declared last.
    CommandsTest() { service.AddCommand(u"note", misc::MakeAutoPointer<Note>(host.facade, notes)); }

    misc::vxstring Write(std::string_view text)
    {
        // Replaces the whole file, so a test that continues one has to repeat the lines that are
        // done.
        tests::WriteBytes(folder.Path() / "commands.txt", text);
        return misc::vxstring((folder.Path() / "commands.txt").string());
    }

    /// What the commands did, and how many there were.
    std::string Process(std::string_view text, std::uint64_t doneCount = 0)
    {
        // On the way in, the count says how many commands to skip; on the way out, it includes
        // those just handled.
        service.ProcessFile(Write(text), doneCount);
        // Empties the notes, so that the next call starts without them.
        return std::exchange(notes, {}) + " " + std::to_string(doneCount);
    }

    const tests::TemporaryFolder folder;
    tests::Host host{"mill3"};
    vxSimulationCommandsProcessingService service{host.facade};
    std::string notes;
};

TEST_F(CommandsTest, FindsTheCommandsInAFile)
{
    const std::string longPath(5000, 'x');
    // Comments and blank lines don't count, but unknown commands do. Spaces before a name are
    // skipped, then tabs: the name is found after two spaces and a tab, but not after a tab and a
    // space. By the same rule one space stays in front of "more". Names ignore case, arguments
    // keep it. The last text is UTF-16 with a byte order mark: 2 bytes for the mark and 12 for six
    // characters, given as a length because of the zeros.
    const struct
    {
        std::string text;
        std::string result;
    } cases[] = {
        {"note 1\nnote 2\nnote 3", "[1][2][3] 3"},
        {"note 1\r\nnote 2\r\n", "[1][2] 2"},
        {"(a comment\n\n  \t\t\nnote 1\n", "[1] 1"},
        {"NOTE Capitals Stay", "[Capitals Stay] 1"},
        {"  \tnote  \t more", "[ more] 1"},
        {"unknown\nnote\n (note\n\t note\nnote\t\n", "[] 5"}, // only the second one is known
        {"note " + longPath + "\nnote 2\n", "[" + longPath + "][2] 2"},
        {"note \xC3\xA4.xml", "[\xC3\xA4.xml] 1"},
        {std::string("\xFF\xFEn\0o\0t\0e\0 \0\xE4\0", 14), "[\xC3\xA4] 1"},
    };
    for (const auto& [text, result] : cases)
        EXPECT_EQ(Process(text), result) << text;
}

TEST_F(CommandsTest, EachCommandIsCarriedOutOnce)
{
    // One command is done, so the first is skipped. The comment that has appeared since doesn't
    // shift the count.
    EXPECT_EQ(Process("note 1\n(new\nnote 2\nnote 3\n", 1), "[2][3] 3");
    // The count decides and not the text: a first line that has changed isn't carried out again.
    EXPECT_EQ(Process("changed\nnote 2\n", 2), " 2");

    std::uint64_t doneCount = 0;
    const misc::vxstring file = Write("note fail\nnote 2\n");
    // The count is raised although the command throws, so the second call goes on with the next
    // line instead of failing at the same one forever.
    EXPECT_THROW(service.ProcessFile(file, doneCount), misc::vxException);
    service.ProcessFile(file, doneCount);
    EXPECT_EQ(notes, "[fail][2]");
}

TEST_F(CommandsTest, LeavesALineThatIsBeingWritten)
{
    std::uint64_t doneCount = 0;
    // Returns true while a last line without an end is left over. That line isn't counted, so it
    // is read afresh as 25 once it is complete.
    EXPECT_TRUE(service.ProcessWholeLines(Write("note 1\nnote 2"), doneCount));
    EXPECT_EQ(doneCount, 1U);
    EXPECT_FALSE(service.ProcessWholeLines(Write("note 1\nnote 25\n"), doneCount));
    EXPECT_EQ(notes, "[1][25]");
}

TEST_F(CommandsTest, MustNotComeFromOthers)
{
    using std::filesystem::perms;
    std::uint64_t doneCount = 0;
    const misc::vxstring file = Write("note 1\n");
    // Anybody may write to the file now, and both ways of processing refuse it before a command
    // runs. Write access for the group is accepted further down.
    std::filesystem::permissions(folder.Path() / "commands.txt", perms::owner_all | perms::others_write);
    EXPECT_THROW(service.ProcessFile(file, doneCount), misc::vxException);
    EXPECT_THROW(service.ProcessWholeLines(file, doneCount), misc::vxException);
    std::filesystem::permissions(folder.Path() / "commands.txt",
                                 perms::owner_all | perms::group_write | perms::others_read);
    service.ProcessFile(file, doneCount);
    EXPECT_EQ(notes, "[1]");
}

TEST_F(CommandsTest, DriveTheSimulation)
{
    host.Load(tests::sampleJobs[0]); // three moves with X 0, 50 and 50, then two with X 50 and -50
    const auto getX = [this] { return host.facade.GetAxisValue(u"X"); };
    const auto getMove = [this] { return host.facade.GetCurrentMove()->GetBlockNr(); };

    // The rows build on one another, each starting at the move where the last one ended. Going
    // back 2 from move 5 gives 3. Operation 2 begins at move 4, and an operation that doesn't
    // exist changes nothing. Move 6 doesn't exist either, but leads to move 1, even from move 3.
    // An axis command without a value keeps the 12.5 that was set before.
    const struct
    {
        const char* commands;
        std::uint32_t move;
        double x;
    } cases[] = {
        {"forward", 2, 50},
        {"forward 3", 5, -50},
        {"forward many", 5, -50},
        {"forward -1", 5, -50},
        {"back 2", 3, 50},
        {"setcurrentoperation 2", 4, 50},
        {"setcurrentoperation 3", 4, 50}, // there is none
        {"setcurrentmove 5", 5, -50},
        {"setcurrentmove 0", 1, 0},
        {"setcurrentmove 3\nsetcurrentmove 6", 1, 0}, // there is none
        {"nextoperation", 4, 50},
        {"previousoperation", 1, 0},
        {"setaxisvalue X 12.5", 1, 12.5},
        {"setaxisvalue X", 1, 12.5},
        {"setmanualmode 0\nforward", 2, 50},
    };
    for (const auto& [commands, move, x] : cases)
    {
        Process(commands);
        EXPECT_EQ(getMove(), move) << commands;
        EXPECT_EQ(getX(), x) << commands;
    }

    Process("restart\nrun");
    EXPECT_EQ(host.facade.GetSimulationStatus(), vxRovanSimulationStatus::Running);
    Process("pause");
    EXPECT_EQ(host.facade.GetSimulationStatus(), vxRovanSimulationStatus::Paused);
    Process("stop");
    EXPECT_EQ(host.facade.GetSimulationStatus(), vxRovanSimulationStatus::Stopped);

    // A machine file that can't be found leaves the loaded moves alone.
    Process("loadmachine nowhere.xml");
    EXPECT_FALSE(host.facade.IsMoveListEmpty());
    // Loading works while the simulation is running. It replaces the machine and clears the moves,
    // which were made for the old one.
    Process("run\nloadmachine " + tests::Host::GetMachineFile("trunnion5").ToAscii());
    EXPECT_TRUE(host.facade.IsMoveListEmpty());
    EXPECT_EQ(host.facade.GetAvailableAxes().size(), 5U);
}

TEST_F(CommandsTest, ShowTheToolpathOfOneOperationOrAll)
{
    using Mode = tpgraphic::ToolpathSettings::Mode;
    // Reads the setting afresh at each call, so it shows what the last command has stored.
    const auto getMode = [this] { return host.facade.GetToolpathManager()->GetIniParams().GetRenderingMode(); };
    host.Load(tests::sampleJobs[0]);
    Process("tprendersingleoperation");
    EXPECT_EQ(getMode(), Mode::SingleOperation);
    Process("tprenderalloperations");
    EXPECT_EQ(getMode(), Mode::AllOperations);
}

} // namespace
