/*
 * Checks on a mill-turn sample machine which tools, stocks and chucks turn in an operation. Assign
 * takes the operation's spindles, mountings and tool jobs and fills three lists, which the tests
 * write as one line of text to compare. For such an operation, DescribeUnknownNames is called
 * after Assign and tells which spindles found nothing to turn. StopReplacedStocks compares two
 * operations and lists stocks that are no longer mounted as standing still.
 */
#include <rovan/shell/loading/SpindleAssignment.h>

#include <tests/rovan/machine/SampleMachine.h>

#include <gtest/gtest.h>

#include <string>

namespace
{

using Operation = opCollection::vxRovanCoreOperation;
using Defines = vxRovanOperationDefines;
using Mode = Defines::TurningSpindleMode;
using Type = Defines::TurningSpindleType;

const rovan::vxRovanMachDef& GetMillTurn()
{
    // Read once and kept until the program ends, so the returned reference stays valid for every
    // test.
    static const auto machine = tests::ReadSampleMachine("millturn");
    return *machine;
}

// An empty name leaves it to the assignment to find out what turns, with the type as a hint.
Defines::SpindleInformation MakeSpindle(const misc::vxstring& name, Mode mode, Type type = Type::Undefined)
{
    Defines::SpindleInformation spindle;
    spindle.SetId(name);
    spindle.SetMode(mode);
    spindle.SetType(type);
    return spindle;
}

/// As "tool; stock, stock; chuck", each with its mode behind.
std::string Write(const Operation& operation)
{
    std::string text;
    for (const auto* const spindles : {&operation.toolSpindles, &operation.stockSpindles, &operation.chuckSpindles})
    {
        // The semicolon before the stocks is written even without stocks, the one before the
        // chucks only if there are some. So ";" means that nothing was assigned, and ";;
        // sub_spindle1" is a chuck without tool or stock.
        if (spindles == &operation.stockSpindles || !spindles->empty())
            text += spindles == &operation.toolSpindles ? "" : ";";
        for (const auto& spindle : *spindles)
        {
            EXPECT_EQ(spindle.GetType(), spindles == &operation.toolSpindles ? Type::Tool : Type::Stock);
            // The mode follows as its number: Turning gives 1, TurningClockwise 3 and NotTurning
            // 0.
            text += " " + spindle.GetId().ToAscii() + std::to_string(static_cast<int>(spindle.GetMode()));
        }
    }
    return text;
}

struct Case
{
    friend std::ostream& operator<<(std::ostream& out, const Case& test) { return out << test.name; }

    const char* name;
    Operation::Input::Spindles spindles;
    Operation::Input::Mountings mountings;
    Operation::Input::ToolJobs jobs;
    const char* assigned;
};

class Spindles : public testing::TestWithParam<Case>
{
};

TEST_P(Spindles, TurnToolsAndStocks)
{
    Operation operation;
    operation.spindles = GetParam().spindles;
    operation.mountings = GetParam().mountings;
    operation.toolJobs = GetParam().jobs;
    shell::SpindleAssignment(GetMillTurn()).Assign(operation);
    EXPECT_EQ(Write(operation), GetParam().assigned);
}

Defines::ToolJob MakeJob(const misc::vxstring& tool, const misc::vxstring& workpiece)
{
    Defines::ToolJob job(tool, workpiece);
    job.kinematicBranch = u"C1";
    job.workpieceName = workpiece;
    return job;
}

const Defines::Mounting first(u"workpiece_transform", u"first_part", false);
const Defines::Mounting second(u"second_transform", u"second_part", false);
// Names an object that isn't found, so the result is the same as without any mounting.
const Defines::Mounting unknown(u"workpiece_transform", u"nothing", false);

// A spindle of the machine turns the stock it holds and is listed as a chuck, even when it holds
// none. A nameless spindle turns the tools of the jobs, each once though "tool" has two jobs, or
// their stock if its type says so. Without jobs it turns the only stock there is; with two mounted
// stocks the choice is open and nothing turns.
INSTANTIATE_TEST_SUITE_P(
    Cases, Spindles,
    testing::Values(
        Case{"Named",
             {MakeSpindle(u"stock", Mode::Turning), MakeSpindle(u"tool", Mode::TurningClockwise)},
             {},
             {},
             " tool3; stock1"},
        Case{"NamedInMountedPart", {MakeSpindle(u"first_stock", Mode::Turning)}, {first}, {}, "; first_stock1"},
        Case{"NamedInPartThatIsNotThere", {MakeSpindle(u"first_stock", Mode::Turning)}, {second}, {}, ";"},
        Case{"SpindleOfMachine", {MakeSpindle(u"main_spindle", Mode::Turning)}, {}, {}, "; stock1; main_spindle1"},
        Case{"SpindleWithMountedPart",
             {MakeSpindle(u"sub_spindle", Mode::TurningClockwise), MakeSpindle(u"first_stock", Mode::NotTurning)},
             {Defines::Mounting(u"sub_workpiece_transform", u"second_part", false), first},
             {},
             "; first_stock0 second_stock3; sub_spindle3"},
        Case{"EmptySpindle", {MakeSpindle(u"sub_spindle", Mode::Turning)}, {first}, {}, ";; sub_spindle1"},
        Case{"ToolsOfJobs",
             {MakeSpindle({}, Mode::Turning)},
             {},
             {MakeJob(u"tool", u"workpiece"), MakeJob(u"back_tool", u"workpiece"), MakeJob(u"tool", u"workpiece")},
             " tool1 back_tool1;"},
        Case{"StockOfJob",
             {MakeSpindle({}, Mode::Turning, Type::Stock)},
             {},
             {MakeJob(u"tool", u"workpiece")},
             "; stock1"},
        Case{"OnlyStock", {MakeSpindle({}, Mode::Undefined)}, {}, {}, "; stock2"},
        Case{"OnlyMountedStock", {MakeSpindle({}, Mode::Undefined)}, {first}, {}, "; first_stock2"},
        Case{"TwoMountedStocks", {MakeSpindle({}, Mode::Undefined)}, {first, second}, {}, ";"},
        Case{"NothingMounted", {MakeSpindle({}, Mode::Undefined)}, {unknown}, {}, "; stock2"}),
    [](const auto& test) { return std::string(test.param.name); });

/// Hosts easily take the name of the axis, or of a part that this operation doesn't mount.
TEST(SpindleAssignment, TellsOfNamesThatTurnNothing)
{
    const shell::SpindleAssignment spindles(GetMillTurn());
    Operation operation;
    operation.number = 10;
    // Only C1 is to be told: the stock is found, and C2 isn't turning, which is how an unknown
    // spindle is checked anyway.
    operation.spindles = {MakeSpindle(u"stock", Mode::Turning),
                          MakeSpindle(u"C1", Mode::TurningClockwise),
                          MakeSpindle(u"C2", Mode::NotTurning)};
    spindles.Assign(operation);
    const std::vector<misc::vxstring> expected = {
        u"Operation 10 turns \"C1\", which is neither a tool nor a stock. It is checked as if it stood still."};
    EXPECT_EQ(shell::SpindleAssignment::DescribeUnknownNames(operation), expected);

    // This input operation goes in without Assign and must still give the same text.
    vxRovanCADCAMInputOperation ofStream;
    ofStream.SetNumber(10);
    ofStream.SetSpindleInformation(operation.spindles);
    EXPECT_EQ(spindles.DescribeUnknownNames(ofStream), expected);
}

TEST(SpindleAssignment, TellsWhenNobodyKnowsWhichStockTurns)
{
    const shell::SpindleAssignment spindles(GetMillTurn());
    Operation operation;
    operation.number = 10;
    operation.spindles = {MakeSpindle({}, Mode::Turning, Type::Stock)};
    spindles.Assign(operation);
    EXPECT_EQ(shell::SpindleAssignment::DescribeUnknownNames(operation), std::vector<misc::vxstring>());
    // Before, it was clear which stock turns. With two mounted parts the nameless spindle could
    // mean either, so a new Assign must lead to one message.
    operation.mountings = {first, second};
    spindles.Assign(operation);
    EXPECT_EQ(shell::SpindleAssignment::DescribeUnknownNames(operation).size(), 1U);
}

TEST(ReplacedStocks, NoLongerTurn)
{
    Operation before;
    Operation now;
    before.mountings = {first, second};
    // The second part takes the mount point of the first, so the first is mounted nowhere while
    // the second is still there. Only first_stock is therefore listed, with mode 0.
    now.mountings = {Defines::Mounting(first.mountPoint, second.object, false), second};
    const shell::SpindleAssignment spindles(GetMillTurn());
    spindles.StopReplacedStocks(now, before);
    EXPECT_EQ(Write(now), "; first_stock0");
    // A second call meets the stock already in the list and must not add it twice.
    spindles.StopReplacedStocks(now, before);
    EXPECT_EQ(Write(now), "; first_stock0");
}

} // namespace
