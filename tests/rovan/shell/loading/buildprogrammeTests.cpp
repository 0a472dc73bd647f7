/*
 * Tests how shell::BuildOperations turns a host's operations into a programme for a sample mill.
 * Small valid operations are made, spoilt and built; the outcome is an exception with a given
 * code, a warning in loadWarnings, or a programme whose moves are counted. Wrong data such as a
 * mirroring matrix is refused even in the last operation, whereas an operation that merely doesn't
 * fit the machine stops the build only when it comes first. The other tests follow how move
 * numbers, shared toolpaths and missing times come through.
 */
#include <rovan/errors/vxRovanException.h>
#include <rovan/shell/loading/buildprogramme.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/messages/codes.h>

#include <tests/rovan/machine/SampleMachine.h>
#include <tests/support/Exceptions.h>

#include <cmath>
#include <functional>
#include <limits>
#include <sstream>

namespace
{

using Input = vxRovanCADCAMInputOperation;
using Operations = vxRovanOperationsProgramme::Operations;
using Matrix = cadcam::vxMatrix<double, 4, 4>;

const rovan::vxRovanMachDef& GetMachine()
{
    // Read once and kept until the process ends, so the reference stays valid for all tests.
    static const auto machine = tests::ReadSampleMachine("mill3");
    return *machine;
}

/// Each move goes one further and takes a second.
Input MakeOperation(std::size_t moveCount)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (std::size_t number = 0; number < moveCount; ++number)
    {
        vxEnrichedPostedMove move(1);
        move.SetAxisValue(0, static_cast<float>(number));
        move.SetTime(1);
        toolpath->push_back(move);
    }
    // One axis name fits the one value of each move. The 7 is the number by which warnings name
    // the operation.
    return {{}, {u"X"}, {}, {}, toolpath, {}, 7};
}

cadcam::vxEnrichedTool MakeTool(const misc::vxstring& name)
{
    return cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), name);
}

vxCLIFRTCPCommand KeepTip(bool isOn)
{
    return {isOn ? vxCLIFRTCPCommand::Mode::On : vxCLIFRTCPCommand::Mode::Off, false};
}

struct WrongInput
{
    friend std::ostream& operator<<(std::ostream& out, const WrongInput& test) { return out << test.name; }

    const char* name;
    std::uint32_t code;
    // Gets two valid operations of two moves each and breaks them.
    std::function<void(Operations&)> spoil;
};

class WrongOperations : public testing::TestWithParam<WrongInput>
{
};

TEST_P(WrongOperations, AreRefused)
{
    Operations operations{MakeOperation(2), MakeOperation(2)};
    GetParam().spoil(operations);
    shell::Programme programme;
    try
    {
        // FAIL returns from the test rather than throwing, so the handler below deals only with
        // what the build throws.
        shell::BuildOperations(programme, operations, {GetMachine()});
        FAIL() << "nothing thrown";
    }
    catch (const misc::vxException& error)
    {
        EXPECT_EQ(error.GetErrorCode(), GetParam().code) << error.GetMessage().ToAscii();
    }
}

vxEnrichedPostedMove& GetLastMove(Operations& operations)
{
    // The move belongs to the toolpath that the operation holds, so changes made through the
    // reference reach the build.
    return operations.back().GetEnrichedPostedTP()->back();
}

Matrix Scale(double x, double y, double z)
{
    Matrix matrix;
    // The diagonal scales the axes; an odd number of negative factors, as in Scale(-1, 1, 1),
    // mirrors.
    matrix(0, 0) = x;
    matrix(1, 1) = y;
    matrix(2, 2) = z;
    return matrix;
}

// Apart from None, the entries spoil the last operation, so the checks have to reach beyond the
// first. Stretch shows that a scale off by a thousandth is already too much.
INSTANTIATE_TEST_SUITE_P(
    Cases, WrongOperations,
    testing::Values(WrongInput{"None", codes::NoOperationDefined, [](Operations& all) { all.clear(); }},
                    WrongInput{"Mirror",
                               codes::MatrixChangesShape,
                               [](Operations& all) { all.back().SetTransforms({{u"table", Scale(-1, 1, 1)}}); }},
                    WrongInput{"Stretch",
                               codes::MatrixChangesShape,
                               [](Operations& all) { all.back().SetTransforms({{u"table", Scale(1, 1, 1.001)}}); }},
                    WrongInput{"MirrorAfterToolTwice", // the most basic error comes first
                               codes::MatrixChangesShape,
                               [](Operations& all)
                               {
                                   // The duplicate stands in the first operation and the mirror in
                                   // the last, yet the mirror is what gets reported. So the
                                   // matrices of all operations have to be checked before the tool
                                   // names.
                                   all.front().SetTools({MakeTool(u"T1"), MakeTool(u"T1")});
                                   all.back().SetTransforms({{u"table", Scale(-1, 1, 1)}});
                               }},
                    WrongInput{"ToolTwice",
                               codes::DuplicatedToolName,
                               [](Operations& all) { all.back().SetTools({MakeTool(u"T1"), MakeTool(u"T1")}); }},
                    WrongInput{"AxisTwice",
                               codes::AxisCountMismatch,
                               [](Operations& all) { all.back().SetAxisNames({u"X", u"X"}); }},
                    WrongInput{"PlaceThatIsNone",
                               codes::MatrixChangesShape,
                               [](Operations& all)
                               {
                                   Matrix nowhere;
                                   // One infinite entry is enough for the whole matrix to be
                                   // refused.
                                   nowhere(0, 3) = std::numeric_limits<double>::infinity();
                                   all.back().SetTransforms({{u"table", nowhere}});
                               }},
                    WrongInput{"NoNumber",
                               codes::CantSetOperation,
                               [](Operations& all) { GetLastMove(all).SetAxisValue(0, std::nanf("")); }},
                    WrongInput{"EndlessWay",
                               codes::CantSetOperation,
                               [](Operations& all) { GetLastMove(all).SetAxisValue(0, HUGE_VALF); }},
                    WrongInput{"MoreValuesLater",
                               codes::AxisCountMismatch,
                               [](Operations& all) { GetLastMove(all).SetAxisCount(2); }},
                    WrongInput{"UnknownPart",
                               codes::UnknownMagazine,
                               [](Operations& all) { all.back().SetMountings({{u"table", u"nothing", false}}); }},
                    WrongInput{"UnknownPlace",
                               codes::UnknownObject,
                               [](Operations& all) { all.back().SetMountings({{u"nowhere", u"probe", false}}); }},
                    WrongInput{"JobWithoutObject",
                               codes::InvalidToolJobObject,
                               [](Operations& all)
                               {
                                   // The tool has to exist, so that the object of the job is the
                                   // one thing wrong.
                                   all.back().SetTools({MakeTool(u"T1")});
                                   all.back().SetToolJobs({{u"T1", u"nowhere"}});
                               }}),
    [](const auto& test) { return std::string(test.param.name); });

// They fail once they are reached. Until then, the others can be simulated, unless there are none.
TEST(Programmes, TellOfOperationsThatWillFail)
{
    const struct
    {
        std::function<void(Input&)> spoil;
        std::uint32_t error; ///< when it is the first one
        const char* reason;
    } cases[] = {
        {[](Input& input) { input.SetTools({MakeTool(u"T1")}); },
         codes::CantSetOperation,
         "The job doesn't fit this machine, which has no tool holder \"T1\"."},
        {[](Input& input)
         {
             // Both misfits, the tool holder and the axis, end up in one message. The tool called
             // "tool" isn't complained of.
             input.SetTools({MakeTool(u"tool"), MakeTool(u"table")});
             input.SetAxisNames({u"Q"});
         },
         codes::CantSetOperation,
         "The job doesn't fit this machine, which has no tool holder \"table\", no axis \"Q\".:\n  Could not find axis "
         "name."},
        {[](Input& input) { input.SetTransforms({{u"table", {}}}); },
         codes::CantSetOperation,
         "\"table\" can't be placed: only transforms can."},
    };
    for (const auto& [spoil, error, reason] : cases)
    {
        // The good operation in front keeps the build going, so the spoilt one leaves just a
        // warning.
        Operations operations{MakeOperation(2), MakeOperation(2)};
        spoil(operations.back());
        shell::Programme programme;
        shell::BuildOperations(programme, operations, {GetMachine()});
        // Must end the test on failure, because the next line reads the first element.
        ASSERT_EQ(programme.loadWarnings.size(), 1U) << reason;
        const std::string warning = programme.loadWarnings[0].ToAscii();
        EXPECT_TRUE(warning.starts_with("Error setting Operation 7. ") && warning.ends_with(reason)) << warning;

        // Now the spoilt operation comes first and nothing before it can be simulated, so the same
        // misfit throws.
        operations.pop_front();
        EXPECT_THAT([&] { shell::BuildOperations(programme, operations, {GetMachine()}); }, tests::Raises(error))
            << reason;
    }
}

/// Where the tip of the tool is kept, as "3 on, 5 off".
std::string Write(const shell::Programme::RTCPSettings& settings)
{
    std::ostringstream text;
    for (const auto& [number, setting] : settings)
        text << (text.str().empty() ? "" : ", ") << number
             << (setting->command.GetMode() == vxCLIFRTCPCommand::Mode::On ? " on" : " off");
    return text.str();
}

// A tool that is placed under a wrong name stands elsewhere, and all that it touches is missed.
TEST(Programmes, TellOfPlacesThatTheMachineLacks)
{
    Operations operations{MakeOperation(2), MakeOperation(2)};
    // Both operations name the same places, but the missing object is told of once. The name
    // other_transform brings no warning; unlike tooltransform it comes with a default matrix.
    for (Input& operation : operations)
        operation.SetTransforms({{u"tool_transform", {}},
                                 {u"probe_body", Matrix::CreateTranslation({0, 0, 1})},
                                 {u"other_transform", {}},
                                 {u"tooltransform", Matrix::CreateTranslation({0, 0, 1})}});
    shell::Programme programme;
    shell::BuildOperations(programme, operations, {GetMachine()});
    EXPECT_EQ(programme.loadWarnings,
              std::vector<misc::vxstring>{
                  u"The job says where \"tooltransform\" stands, but the machine has no such object."});
}

// An operation without moves gets one of its own, which moves the numbers of all that follow.
TEST(Programmes, KeepTheTipFromTheRightMovesOn)
{
    Operations operations{MakeOperation(0), MakeOperation(3), MakeOperation(3)};
    for (Input& operation : operations)
    {
        operation.AddInitializationBlockCommand(misc::MakeAutoPointer<vxCLIFRTCPCommand>(KeepTip(false)));
        operation.AddInitializationBlockCommand(misc::MakeAutoPointer<vxCLIFRTCPCommand>(KeepTip(true)));
    }
    // Positions count from 1 within the operation, which has three moves: 0 and 4 lie outside and
    // have no effect, and 3 is the last move.
    operations.back().SetIndexedRTCPCommands({{0, KeepTip(false)}, {3, KeepTip(false)}, {4, KeepTip(false)}});
    shell::Programme programme;
    shell::BuildOperations(programme, operations, {GetMachine()});
    // The empty operation takes number 1 and sets nothing. The second has moves 2 to 4 and the
    // third 5 to 7, so position 3 of the third is 4 + 3 = 7. Of the two initial commands the later
    // one, on, holds from the first move.
    EXPECT_EQ(Write(programme.rtcpSettings), "2 on, 5 on, 7 off");
}

// Drilling the same holes twice may well be done with one list of moves.
TEST(Programmes, ConsumeMovesThatOperationsShare)
{
    for (const bool consumesInput : {false, true})
    {
        const Input operation = MakeOperation(3);
        shell::Programme programme;
        // Both entries point to the same toolpath. Were it emptied after its first use, the second
        // operation would be left without moves and get a single one of its own, which makes 3 + 1
        // + 1 = 5 instead of 7.
        shell::BuildOperations(programme, {operation, operation, MakeOperation(1)}, {GetMachine(), consumesInput});
        EXPECT_EQ(programme.operations->GetTotalMoveEntryCount(), 7);
        EXPECT_EQ(programme.operations->GetOperationAt(1)->moves.back().GetAxisValue(0), 2);
        EXPECT_EQ(operation.GetEnrichedPostedTP()->size(), consumesInput ? 0 : 3);
    }
}

struct MissingTimes
{
    std::size_t without; ///< of 5 moves, of which the first never takes time
    // In percent of the moves that should take time. The warning comes only up to this share: one
    // of four is 25, which a threshold of 25 admits and 24.9 does not.
    double threshold;
    // False when a time is missing, whether or not the threshold lets a warning through.
    bool isValid;
    std::size_t warningCount;
};

TEST(Programmes, TellOfMissingTimes)
{
    for (const MissingTimes& test :
         {MissingTimes{0, 100, true, 0}, MissingTimes{1, 25, false, 1}, MissingTimes{1, 24.9, false, 0}})
    {
        const Input operation = MakeOperation(5);
        // The axis values run from 0 to 4, so without = 1 clears the time of the move at 4 and
        // without = 0 clears none.
        for (vxEnrichedPostedMove& move : *operation.GetEnrichedPostedTP())
            if (move.GetAxisValue(0) >= static_cast<float>(5 - test.without))
                move.SetTime(0);
        shell::Programme programme;
        shell::BuildOperations(programme, {operation}, {GetMachine(), false, nullptr, test.threshold});
        EXPECT_EQ(programme.hasValidTimes, test.isValid);
        EXPECT_EQ(programme.loadWarnings.size(), test.warningCount);
    }
}

} // namespace
