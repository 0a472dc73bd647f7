/*
 * Composes operations that run at the same time into one and checks what becomes of their texts,
 * numbers, transforms, tools, tool jobs, mountings and stock modes. The fixture builds a small
 * lathe and owns all that the composer is given. A test prepares operations, calls Compose and
 * examines the composed operation. As that one lives as long as the fixture, it carries its state
 * from one call to the next, and tests with several cases have to set again what a case depends
 * on.
 */
#include <rovan/messages/vxRovanResource.h>
#include <rovan/multistream/compose/vxRovanOperationComposer.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxReamer.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <misc/messages/FillInserts.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/multistream/compose/Mountings.h>
#include <tests/support/Exceptions.h>

namespace
{

using misc::vxstring;
using Operation = vxRovanCADCAMInputOperation;
using Mode = Operation::Defines::TurningSpindleMode;
using SpindleSyncInfo = SpindleSynchronization::Info;
using testing::ElementsAre;
using testing::Pair;

// Tools of the same kind and name count as equal here, so another kind under the same name makes a
// conflicting definition.
template <class Kind = cadcam::vxEndMill>
cadcam::vxEnrichedTool MakeTool(const vxstring& name)
{
    return cadcam::vxEnrichedTool(misc::MakeAutoPointer<Kind>(), name);
}

// Shifts along X only, so two transforms with one name agree just when their x is the same.
Operation::Transforms::value_type MakeTransform(const vxstring& name, double x)
{
    return {name, cadcam::vxMatrix<double, 4, 4>::CreateTranslation({x, 0, 0})};
}

/// @param values of each move, for the axes
Operation MakeOperation(const vxstring& comment, std::int32_t number, const Operation::Texts& axes = {u"X"},
                        const std::vector<std::vector<float>>& moves = {{0}, {1}})
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const std::vector<float>& values : moves)
    {
        vxEnrichedPostedMove move(values.size());
        // Values belong to the axes by position: with the axes X and C1, the values {5, 90} put X
        // at 5 and C1 at 90.
        for (std::size_t axis = 0; axis < values.size(); ++axis)
            move.SetAxisValue(axis, values[axis]);
        move.SetMoveType(vxEnrichedPostedMoveN::CONTOUR_MOVE);
        toolpath->push_back(move);
    }
    return Operation(u"", axes, {}, {}, toolpath, comment, number);
}

/// A lathe with two spindles, which can carry the parts A and B and turn their stocks in opposite senses.
class vxRovanOperationComposerTest : public testing::Test
{
protected:
    // Mountings refer to the adapters main and sub and to the names A and B, under which the jaws,
    // workpiece and stock of each part are added. C1 carries the main spindle and C2 the other
    // one.
    vxRovanOperationComposerTest()
    {
        tests::AddObjects(
            machine,
            "turn:C1 ( spindle:main_spindle ( adapter:main ) ) turn:C2 ( spindle:sub_spindle ( adapter:sub ) ) "
            "slide:X ( transform:head ( tool:T1 ) transform:rest ( fixture:steady ) )");
        tests::AddObjects(machine, "fixture:jaws_a ( workpiece:part_a stock:stock_a )", u"A");
        tests::AddObjects(machine, "fixture:jaws_b ( workpiece:part_b stock:stock_b )", u"B");
        // Makes the spindles face each other in effect: when they are coupled, a stock that turns
        // clockwise on one goes with a counterclockwise one on the other.
        rovan::MachineTrees::GetObject<rovan::mkdRevolvingSet>(u"sub_spindle", machine.GetNameMap())->SetReverse(true);
    }

    // Gives each operation a stream of its own, numbered from 1 in the order of the list. The
    // parts only point to the operations, which the caller keeps until the call is over.
    void Compose(const std::vector<Operation>& operations)
    {
        std::vector<StreamPart> parts;
        for (const Operation& operation : operations)
        {
            // Comes before the push_back, as the stream number is taken from the size: the first
            // operation finds no parts and gets stream 1. The numbers add up over several calls in
            // one test.
            streams[parts.size() + 1].push_back(operation.GetNumber());
            parts.push_back({.stream = parts.size() + 1, .operation = &operation, .hasAdvanced = true, .mounts = true});
        }
        // A new composer for each call, so changes that a test makes to the initial transforms or
        // the spindles beforehand are taken into account.
        vxRovanOperationComposer(machine, streams, spindles, initialTransforms, done).Compose(composed, 7, parts);
    }

    rovan::vxRovanMachDef machine{tests::Metric, true};
    vxRovanOperationsSynchronizationData::Streams streams;
    // Is constructed from the machine and so has to be declared after it. The machine gets its
    // objects later, in the body of the constructor.
    SpindleSynchronization spindles{machine};
    Operation::Transforms initialTransforms;
    vxRovanOperationsProgramme::Operations done;
    // Both input and output: the mountings, moves and warnings it has before a call influence the
    // result.
    Operation composed = MakeOperation(u"", 0);
};

/// In English.
vxstring GetWarning(const char* text, const char* name)
{
    // Puts the name where the text has its insert: "define %1!s! differently" becomes "define mill
    // differently".
    return misc::FillInserts(text, {name});
}

// Has to agree word for word with the English message, since whole warnings are compared.
constexpr const char* DifferentDefinitions =
    "Operations that run at the same time define %1!s! differently. The first definition is used.";
constexpr const char* StockOnMovingRotaryAxis = "The rotary axis %1!s! moves while its stock is turned by a spindle.";

TEST_F(vxRovanOperationComposerTest, JoinsTextsAndNumbers)
{
    std::vector<Operation> operations = {
        MakeOperation(u"rough", 12), MakeOperation(u"", 7), MakeOperation(u"bore", 30)};
    operations[0].SetUniqueNumber(-50000);
    operations[0].SetParentNumber(3);
    operations[1].SetUniqueNumber(8);
    // Names come in two notations, separated by spaces with quotes around those that contain one,
    // or ended by <EOC>. "Y 1" is in both lists and appears once in the result, which uses <EOC>
    // throughout.
    operations[0].SetHeaderAxisNames(u"X \"Y 1\"");
    operations[1].SetHeaderAxisNames(u"Y 1<EOC>Z<EOC>");
    // The last column may lack its <EOC>, but the joined text has one after each column, and the
    // repeated N is left out.
    operations[0].SetCommentColumns(u"N<EOC>G code");
    operations[2].SetCommentColumns(u"N<EOC>M code<EOC>");
    Compose(operations);
    // The empty comment of the second operation keeps its place, hence the two spaces between the
    // plus signs.
    EXPECT_EQ(composed.GetComment(), u"rough +  + bore");
    EXPECT_EQ(composed.GetNumber(), 7);
    EXPECT_EQ(composed.GetUniqueNumber(), -50000);
    EXPECT_EQ(composed.GetParentNumber(), 3);
    EXPECT_EQ(composed.GetHeaderAxisNames(), u"X<EOC>Y 1<EOC>Z<EOC>");
    EXPECT_EQ(composed.GetCommentColumns(), u"N<EOC>G code<EOC>M code<EOC>");

    const StreamPart parts[] = {{1, &operations[0]}, {2, &operations[1]}, {5, &operations[2]}};
    // The second operation is shown with its unique number 8 instead of 7, the third, which was
    // given none, with its number 30.
    EXPECT_EQ(vxRovanOperationComposer::GetProgressText(parts), u"Building operation 5 + 8 + 30");
}

TEST_F(vxRovanOperationComposerTest, KeepsTheFirstOfRecordsWithOneName)
{
    std::vector<Operation> operations = {MakeOperation(u"", 1), MakeOperation(u"", 2), MakeOperation(u"", 3)};
    initialTransforms = {MakeTransform(u"rest", 5)}; // which gives way to what the operations say
    operations[0].SetTransforms({MakeTransform(u"head", 1)});
    operations[1].SetTransforms({MakeTransform(u"head", 2), MakeTransform(u"rest", 6)});
    operations[2].SetTransforms({MakeTransform(u"head", 1), MakeTransform(u"rest", 5)});
    operations[0].SetTools({MakeTool(u"mill"), MakeTool(u"drill")});
    // A reamer under the name of an end mill. The second and the third operation both differ from
    // the first, yet there is one warning for the name.
    operations[1].SetTools({MakeTool<cadcam::vxReamer>(u"mill"), MakeTool(u"tap")});
    operations[2].SetTools({MakeTool<cadcam::vxReamer>(u"mill"), MakeTool(u"drill")});
    // Also comes from the third operation, but is to be listed once.
    composed.SetWarningMessages({u"found before"});
    operations[2].SetWarningMessages({u"found before", u"of the host"});
    Compose(operations);
    // The transform "rest" keeps the first place, which it has from the initial transforms, but
    // not their 5: the 6 of the second operation replaces it, and the 5 of the third comes too
    // late. For "head" the 1 of the first operation stays.
    EXPECT_THAT(composed.GetTransforms(), ElementsAre(MakeTransform(u"rest", 6), MakeTransform(u"head", 1)));
    EXPECT_THAT(composed.GetTools(), ElementsAre(MakeTool(u"mill"), MakeTool(u"drill"), MakeTool(u"tap")));
    EXPECT_THAT(composed.GetWarningMessages(),
                ElementsAre(u"found before",
                            GetWarning(DifferentDefinitions, "T1"), // on the head
                            GetWarning(DifferentDefinitions, "mill"),
                            GetWarning(DifferentDefinitions, "rest"),
                            u"of the host"));
}

// Parameters belong to tools by their position in the list. The second operation has one for two
// tools, so joining all lists would give a, b, c and d the parameters of a, b, c and e. Therefore
// the composed list ends after the two of the first operation.
TEST_F(vxRovanOperationComposerTest, GivesNoToolTheColoursOfAnotherOne)
{
    const auto makeOperation = [](std::int32_t number, const Operation::Tools& tools, std::size_t paramCount)
    {
        Operation operation = MakeOperation(u"", number);
        operation.SetTools(tools);
        operation.SetToolParams(Operation::ToolParams(paramCount));
        return operation;
    };
    Compose({makeOperation(1, {MakeTool(u"a"), MakeTool(u"b")}, 2),
             makeOperation(2, {MakeTool(u"c"), MakeTool(u"d")}, 1),
             makeOperation(3, {MakeTool(u"e")}, 1)});
    EXPECT_EQ(composed.GetTools().size(), 5);
    EXPECT_EQ(composed.GetToolParams().size(), 2) << "e would get those of c";
}

TEST_F(vxRovanOperationComposerTest, FindsWhatToolsWorkOn)
{
    // This workpiece is part of the machine and needs no mounting, so it is there even when
    // neither A nor B is.
    tests::AddObjects(machine, "fixture:vice ( workpiece:own_part )");
    struct Case
    {
        const char* name;
        cadcam::vxEnrichedTool tool;
        const char* mountings;
        std::vector<vxstring> objects;
        std::vector<vxstring> expected;
    };
    const auto mill = MakeTool(u"T");
    const auto wire = MakeTool<cadcam::vxWireTool>(u"T");
    // An object that holds or belongs to a workpiece is replaced by that workpiece: jaws_b gives
    // part_b, and stock_a gives part_a. One unrelated to the mounted parts, such as steady or the
    // absent part_a, gives the mounted part_b. Wire tools keep such an object, as do other tools
    // when no part is mounted. An operation without jobs gets one, for the mounted part or else
    // for own_part.
    const Case cases[] = {
        {"workpieces, places and mount points stay",
         mill,
         "main<A sub<B",
         {u"own_part", u"part_b", u"sub", u"head"},
         {u"own_part", u"part_b", u"sub", u"head"}},
        {"what holds a workpiece", mill, "main<A sub<B", {u"jaws_b", u"stock_a"}, {u"part_b", u"part_a"}},
        {"what has nothing to do with any", mill, "sub<B", {u"part_a", u"steady"}, {u"part_b", u"part_b"}},
        {"the same without a mounted part", mill, "", {u"steady"}, {u"steady"}},
        {"the same for a wire", wire, "sub<B", {u"steady"}, {u"steady"}},
        {"no jobs", mill, "sub<B", {}, {u"part_b"}},
        {"no jobs and no mounted part", mill, "", {}, {u"own_part"}},
    };
    for (const auto& [name, tool, mountings, objects, expected] : cases)
    {
        Operation operation = MakeOperation(u"", 1);
        Operation::ToolJobs jobs;
        for (const vxstring& object : objects)
            jobs.emplace_back(u"T", object);
        operation.SetToolJobs(jobs);
        operation.SetTools({tool});
        // The mountings are set on the composed operation, as if earlier ones had left them, and
        // the operation itself asks for none.
        composed.SetMountings(tests::ReadMountings(mountings));
        Compose({operation});
        std::vector<vxstring> found;
        for (const Operation::Defines::ToolJob& job : composed.GetToolJobs())
            found.push_back(job.objectName);
        EXPECT_EQ(found, expected) << name;
    }
}

TEST_F(vxRovanOperationComposerTest, WarnsOfMovingAxesWithTurningStocks)
{
    // Hangs on an axis of its own, so no movement of C1 can carry this stock.
    tests::AddObjects(machine, "turn:B_axis ( stock:own_stock )");
    const struct
    {
        const char* name;
        const char* stock;
        Mode mode;
        float end;
        bool isWarned;
    } cases[] = {
        {"a stock on a spindle", "stock_a", Mode::TurningClockwise, 90, true},
        {"one that stands", "stock_a", Mode::NotTurning, 90, false},
        {"an axis that stays", "stock_a", Mode::TurningClockwise, 10, false},
        {"a stock elsewhere", "own_stock", Mode::Turning, 90, false},
    };
    for (const auto& [name, stock, mode, end, isWarned] : cases)
    {
        // Starts afresh for each case, or warnings of the case before would remain. X moves first
        // while C1 stays at 10, then C1 goes to the end value: 90 is a movement, 10 is none.
        composed = MakeOperation(u"", 0, {u"X", u"C1"}, {{0, 10}, {5, 10}, {5, end}});
        composed.SetMountings(tests::ReadMountings("main<A"));
        Operation operation = MakeOperation(u"", 1);
        operation.SetStockTurningSpindleMode(stock, mode);
        Compose({operation});
        // The whole list is compared, so the movement of X, which isn't a rotary axis, must not
        // cause a warning either.
        EXPECT_EQ(composed.GetWarningMessages(),
                  isWarned ? Operation::Texts{GetWarning(StockOnMovingRotaryAxis, "C1")} : Operation::Texts())
            << name;
    }
}

TEST_F(vxRovanOperationComposerTest, GivesEachStockAMode)
{
    const struct
    {
        const char* name;
        // Is switched after End. With 0 the spindles act on their own, with Start the second one
        // follows the first.
        std::int32_t synchronisation;
        // With two stocks the modes come from the synchronization, even though the operation asks
        // for nothing. Without, the mode asked for one stock determines that of the other.
        bool hasTwoStocks;
        const char* mountings;
        Operation::SpindleModes asked;
        // Has an entry for each mounted stock, NotTurning where nothing turns it. A spindle is
        // listed as well if it was asked for by name, or if it turns without a part, while names
        // that aren't on the machine disappear.
        Operation::SpindleModes modes;
        // Differs from the mountings before in one case: coupled spindles with a turning stock_a
        // bring B to the empty sub-spindle. While stock_a stands, or when each spindle has its own
        // stock, B isn't mounted.
        const char* composedMountings;
    } cases[] = {
        {"a chuck turns what it carries, and itself",
         0,
         false,
         "main<A sub<B",
         {{u"sub_spindle", Mode::TurningClockwise}},
         {{u"stock_a", Mode::NotTurning},
          {u"stock_b", Mode::TurningClockwise},
          {u"sub_spindle", Mode::TurningClockwise}},
         "main<A sub<B"},
        {"others stand, and those that aren't there are left out",
         0,
         false,
         "main<A sub<B",
         {{u"stock_a", Mode::TurningClockwise}, {u"elsewhere", Mode::Turning}},
         {{u"stock_a", Mode::TurningClockwise}, {u"stock_b", Mode::NotTurning}},
         "main<A sub<B"},
        {"coupled spindles turn both parts",
         SpindleSyncInfo::Start,
         false,
         "main<A sub<B",
         {{u"stock_a", Mode::TurningClockwise}},
         {{u"stock_a", Mode::TurningClockwise}, {u"stock_b", Mode::TurningCounterClockwise}},
         "main<A sub<B"},
        {"the slave spindle takes over a part",
         SpindleSyncInfo::Start,
         false,
         "main<A",
         {{u"stock_a", Mode::TurningCounterClockwise}},
         {{u"stock_a", Mode::TurningCounterClockwise}, {u"stock_b", Mode::TurningClockwise}},
         "main<A sub<B"},
        {"but not while nothing turns",
         SpindleSyncInfo::Start,
         false,
         "main<A",
         {{u"stock_a", Mode::NotTurning}},
         {{u"stock_a", Mode::NotTurning}},
         "main<A"},
        {"each spindle has its stock",
         SpindleSyncInfo::Start,
         true,
         "main<A sub<B",
         {},
         {{u"stock_a", Mode::TurningClockwise}, {u"stock_b", Mode::TurningCounterClockwise}},
         "main<A sub<B"},
        {"or turns alone",
         SpindleSyncInfo::Start,
         true,
         "main<A",
         {},
         {{u"stock_a", Mode::TurningClockwise}, {u"sub_spindle", Mode::TurningCounterClockwise}},
         "main<A"},
    };
    for (const auto& [name, synchronisation, hasTwoStocks, mountings, asked, modes, composedMountings] : cases)
    {
        SpindleSyncInfo info;
        info.masterAxis = u"C1";
        info.slaveAxis = u"C2";
        info.slaveObject = u"B";
        info.hasTwoStocks = hasTwoStocks;
        // Shows up in the cases with two stocks only: clockwise for the main spindle, and thus
        // counterclockwise for the reversed one.
        info.spindleMode = static_cast<std::int32_t>(Mode::TurningClockwise);
        // The spindles keep their state over the cases, so End first releases a coupling that the
        // case before has left.
        for (const std::int32_t mode : {SpindleSyncInfo::End, synchronisation})
        {
            info.mode = mode;
            spindles.Switch(info);
        }
        composed.SetMountings(tests::ReadMountings(mountings));
        Operation operation = MakeOperation(u"", 1);
        operation.SetStockTurningSpindleMode(asked);
        Compose({operation});
        // Compares all entries, which also shows that no mode of the previous case is left, such
        // as that of sub_spindle after the first one.
        EXPECT_EQ(composed.GetStockTurningSpindleMode(), modes) << name;
        EXPECT_EQ(tests::Describe(composed.GetMountings()), composedMountings) << name;
    }
}

} // namespace
