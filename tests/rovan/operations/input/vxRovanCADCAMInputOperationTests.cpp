/*
 * Checks the values that describe a job: operations, the programme that holds them and the data
 * that synchronises its streams. Operations are checked for the rule that toolpath and axis names
 * must fit, for what their comparison looks at, and for what is left after a move. The tables of
 * changes start from a prepared object, change one member of a copy and expect the two to differ
 * just where the table says so. Toolpaths, units and synchronisation data are held by pointer: a
 * moved object and its source share them, yet they are compared by content.
 */
#include <rovan/clif/vxCLIFStopCommand.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <tests/support/Exceptions.h>

#include <functional>
#include <limits>

namespace
{

using misc::MakeAutoPointer;
using misc::vxstring;
using Defines = vxRovanOperationDefines;
using Operation = vxRovanCADCAMInputOperation;
using Programme = vxRovanOperationsProgramme;
using SynchronizationData = vxRovanOperationsSynchronizationData;
using Texts = std::vector<vxstring>;

// Makes moves with the given number of axes. With a moveCount of 0 there is no move that could
// contradict the axis names.
Operation::Toolpath MakeToolpath(std::size_t axisCount, int moveCount = 2)
{
    const auto toolpath = MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (int move = 0; move < moveCount; ++move)
        toolpath->push_back(vxEnrichedPostedMove(axisCount));
    return toolpath;
}

Operation MakeOperation(const Texts& axisNames = {u"X", u"Y"}, std::size_t axisCount = 2)
{
    return {u"X Y", axisNames, {}, {}, MakeToolpath(axisCount), u"Rough the pocket", 10};
}

TEST(vxRovanCADCAMInputOperation, RefusesAToolpathForOtherAxes)
{
    const auto raisesInvalidCount = tests::Raises<vxcadcamException>(2156);
    EXPECT_THAT([] { MakeOperation({u"X", u"Y", u"Z"}, 4); }, raisesInvalidCount);
    EXPECT_THAT([] { MakeOperation({}, 4); }, raisesInvalidCount);
    // Names are counted once each: X, Y, X makes two axes, which fits moves with two values.
    EXPECT_NO_THROW(MakeOperation({u"X", u"Y", u"X"}, 2));

    Operation operation = MakeOperation();
    const Operation::Toolpath old = operation.GetEnrichedPostedTP();
    EXPECT_THAT([&] { operation.SetEnrichedPostedTP(MakeToolpath(3)); }, raisesInvalidCount);
    // A refused toolpath leaves the former one in place.
    EXPECT_EQ(operation.GetEnrichedPostedTP(), old);
    // An empty toolpath and none at all fit the two names as well. The one for two axes comes
    // last, because the next step needs it to clash with three names.
    for (const Operation::Toolpath& fitting : {MakeToolpath(3, 0), Operation::Toolpath(), MakeToolpath(2)})
    {
        operation.SetEnrichedPostedTP(fitting);
        EXPECT_EQ(operation.GetEnrichedPostedTP(), fitting);
    }

    // The new names stay, so that a toolpath for them can follow.
    EXPECT_THAT([&] { operation.SetAxisNames({u"X", u"Y", u"Z"}); }, raisesInvalidCount);
    EXPECT_EQ(operation.GetAxisNames(), (Texts{u"X", u"Y", u"Z"}));
    // The toolpath still has two axes, so this passes only because equal names skip the check.
    EXPECT_NO_THROW(operation.SetAxisNames({u"X", u"Y", u"Z"})) << "the same names are not looked at";
    operation.SetEnrichedPostedTP(MakeToolpath(3));
    EXPECT_EQ(operation.GetIndexForAxis(u"Z"), 2);
}

TEST(vxRovanCADCAMInputOperation, FindsAxesByTheirNames)
{
    // Y is listed twice but is one axis, found at its first place, so two names fit the moves with
    // two values. Upper and lower case are told apart.
    const Operation operation = MakeOperation({u"Y", u"X", u"Y"});
    EXPECT_EQ(operation.GetIndexForAxis(u"Y"), 0);
    EXPECT_EQ(operation.GetIndexForAxis(u"X"), 1);
    EXPECT_FALSE(operation.IsAxisAvailable(u"x"));
    EXPECT_THAT([&] { (void)operation.GetIndexForAxis(u"x"); }, tests::Raises(3416, u"cadcam error 3416."));
}

TEST(vxRovanCADCAMInputOperation, ReplacesTheModesOfItsStockSpindles)
{
    using Type = Defines::TurningSpindleType;
    using Mode = Defines::TurningSpindleMode;
    const auto make = [](const char16_t* id, Type type, Mode mode)
    {
        Defines::SpindleInformation spindle;
        spindle.SetId(id);
        spindle.SetType(type);
        spindle.SetMode(mode);
        return spindle;
    };
    Operation operation;
    operation.SetSpindleInformation({make(u"A", Type::Tool, Mode::Turning),
                                     make(u"B", Type::Stock, Mode::Turning),
                                     make(u"C", Type::Undefined, Mode::Turning),
                                     make(u"B", Type::Stock, Mode::NotTurning)});
    // Two entries for B give one mode, that of the later entry. The tool spindle A is listed too.
    EXPECT_EQ(operation.GetStockTurningSpindleMode(),
              (Operation::SpindleModes{{u"A", Mode::Turning}, {u"B", Mode::NotTurning}, {u"C", Mode::Turning}}));

    // Drops the spindles that are not tool spindles, both entries of B and the undefined C, and
    // adds S2 as a stock spindle.
    operation.SetStockTurningSpindleMode(u"S2", Mode::TurningCounterClockwise);
    const Operation::Spindles& spindles = operation.GetSpindleInformation();
    // Stops the test here if the count is wrong, since the next lines index the list.
    ASSERT_EQ(spindles.size(), 2);
    EXPECT_EQ(spindles[0], make(u"A", Type::Tool, Mode::Turning));
    EXPECT_EQ(spindles[1], make(u"S2", Type::Stock, Mode::TurningCounterClockwise));
}

/// An operation with something in each of its members.
Operation MakeFullOperation()
{
    // The table below empties many members, and that is a change only if they hold something here.
    // A new member needs a value here and a line there to be covered.
    Operation operation = MakeOperation();
    operation.SetCommentColumns(u"Tool path comment");
    operation.SetTools({cadcam::vxEnrichedTool(MakeAutoPointer<cadcam::vxEndMill>(), u"T1")});
    operation.SetToolParams({vxRovanToolParams()});
    operation.SetTransforms({{u"Table", {}}});
    operation.SetMountings({{u"Adapter", u"Vice", false}});
    operation.SetStopPositions({1});
    operation.SetIndexedStopCommands({2});
    operation.SetIndexedRTCPCommands({{1, {vxCLIFRTCPCommand::Mode::On, true}}});
    operation.SetToolJobs({{u"T1", u"Workpiece"}});
    operation.SetUniqueNumber(3);
    operation.SetParentNumber(4);
    operation.SetWarningMessages({u"slow"});
    operation.SetSpindleInformation({Defines::SpindleInformation()});
    operation.SetPostConfig({u"machine.post", u"Holder", u"Workpiece"});
    operation.SetToolsAndCustomToolPointsForToolpathRendering({{u"T1", {1, 2, 3}}});
    operation.AddInitializationBlockCommand(MakeAutoPointer<vxCLIFStopCommand>());
    operation.SetMeshReplacements({{u"Table", nullptr}});
    operation.SetMovePresentationFormat({{u"MOVE", Operation::MovePresentationFormatSwitch::Show}});
    operation.SetWorkCoordinatePoint(Defines::WorkCoordinatePoint(u"Workpiece"));
    return operation;
}

// Each line tells whether a change makes the operations unequal. Comment columns, indexed
// commands, warnings, tool points, initialisation, meshes and zero points do not count. Texts that
// count do so to the letter, as "X Y" against "X  Y" and "Table" against "table" show. A toolpath
// built anew with the same two moves is equal, one with three moves is not.
TEST(vxRovanCADCAMInputOperation, ComparesWhatMakesTheJob)
{
    const struct
    {
        const char* name;
        // Must not raise: the swapped axis names, for example, are still two, as the toolpath
        // requires.
        std::function<void(Operation&)> change;
        bool counts;
    } cases[] = {
        {"nothing", [](Operation&) {}, false},
        {"header", [](Operation& other) { other.SetHeaderAxisNames(u"X  Y"); }, true},
        {"comment columns", [](Operation& other) { other.SetCommentColumns(u""); }, false},
        {"axis names", [](Operation& other) { other.SetAxisNames({u"Y", u"X"}); }, true},
        {"tools", [](Operation& other) { other.SetTools({}); }, true},
        {"tool colours", [](Operation& other) { other.SetToolParams({}); }, true},
        {"no toolpath", [](Operation& other) { other.SetEnrichedPostedTP(nullptr); }, true},
        {"equal toolpath", [](Operation& other) { other.SetEnrichedPostedTP(MakeToolpath(2)); }, false},
        {"toolpath", [](Operation& other) { other.SetEnrichedPostedTP(MakeToolpath(2, 3)); }, true},
        {"transforms", [](Operation& other) { other.SetTransforms({{u"table", {}}}); }, true},
        {"mountings", [](Operation& other) { other.SetMountings({}); }, true},
        {"comment", [](Operation& other) { other.SetComment(u""); }, true},
        {"number", [](Operation& other) { other.SetNumber(11); }, true},
        {"stop positions", [](Operation& other) { other.SetStopPositions({2}); }, true},
        {"indexed stops", [](Operation& other) { other.SetIndexedStopCommands({}); }, false},
        {"indexed RTCP", [](Operation& other) { other.SetIndexedRTCPCommands({}); }, false},
        {"tool jobs", [](Operation& other) { other.SetToolJobs({{u"T2", u"Workpiece"}}); }, true},
        {"unique number", [](Operation& other) { other.SetUniqueNumber(0); }, true},
        {"parent number", [](Operation& other) { other.SetParentNumber(0); }, true},
        {"warnings", [](Operation& other) { other.SetWarningMessages({}); }, false},
        {"spindles", [](Operation& other) { other.SetSpindleInformation({}); }, true},
        {"posting", [](Operation& other) { other.SetPostConfig({u"machine.post", u"Holder", u""}); }, true},
        {"tool points", [](Operation& other) { other.SetToolsAndCustomToolPointsForToolpathRendering({}); }, false},
        {"initialisation", [](Operation& other) { other.SetInitializationBlock({}); }, false},
        {"meshes", [](Operation& other) { other.SetMeshReplacements({}); }, false},
        {"columns", [](Operation& other) { other.SetMovePresentationFormat({}); }, true},
        {"zero points", [](Operation& other) { other.SetWorkCoordinatePoint(Defines::WorkCoordinatePoint()); }, false},
    };
    const Operation operation = MakeFullOperation();
    for (const auto& [name, change, counts] : cases)
    {
        // A fresh copy for each line, so that changes do not add up.
        Operation other = operation;
        change(other);
        EXPECT_EQ(other == operation, !counts) << name;
    }
}

TEST(vxRovanCADCAMInputOperation, KeepsItsTextsAndItsToolpathWhenMovedFrom)
{
    Operation source = MakeFullOperation();
    // Taken before the move, as the measure for what arrives and what stays.
    const Operation copy = source;
    Operation constructed = std::move(source);
    Operation target;
    // One move by construction and one by assignment leave two emptied objects for the loop below.
    target = std::move(constructed);
    EXPECT_EQ(target, copy);
    EXPECT_EQ(target.GetInitializationBlock(), copy.GetInitializationBlock()) << "commands are shared";
    EXPECT_EQ(target.GetEnrichedPostedTP(), copy.GetEnrichedPostedTP()) << "toolpaths are shared";

    Operation& same = target;
    // Source and target are one object here, so emptying the source afterwards would lose what it
    // holds.
    target = std::move(same);
    EXPECT_EQ(target, copy) << "moved onto itself";
    // Compared on its own, since the comparison of operations leaves the initialisation out.
    EXPECT_EQ(target.GetInitializationBlock(), copy.GetInitializationBlock());
    EXPECT_EQ(target.GetStockTurningSpindleMode(), copy.GetStockTurningSpindleMode());

    // The texts, the number and the shared toolpath stay as they were, while the lists checked
    // here are empty. The lookup by name must be emptied together with the names, or X would still
    // be found at an index that no longer has a name.
    for (const Operation* emptied : {&source, &constructed})
    {
        EXPECT_EQ(emptied->GetHeaderAxisNames(), copy.GetHeaderAxisNames());
        EXPECT_EQ(emptied->GetCommentColumns(), copy.GetCommentColumns());
        EXPECT_EQ(emptied->GetComment(), copy.GetComment());
        EXPECT_EQ(emptied->GetNumber(), copy.GetNumber());
        EXPECT_EQ(emptied->GetEnrichedPostedTP(), copy.GetEnrichedPostedTP());
        EXPECT_EQ(emptied->GetPostConfig(), copy.GetPostConfig());
        EXPECT_EQ(emptied->GetWorkCoordinatePoint(), copy.GetWorkCoordinatePoint());
        EXPECT_TRUE(emptied->GetAxisNames().empty());
        EXPECT_FALSE(emptied->IsAxisAvailable(u"X"));
        EXPECT_TRUE(emptied->GetTools().empty());
        EXPECT_TRUE(emptied->GetIndexedRTCPCommands().empty());
        EXPECT_TRUE(emptied->GetToolsAndCustomToolPointsForToolpathRendering().empty());
        EXPECT_TRUE(emptied->GetInitializationBlock().empty());
    }
}

TEST(vxRovanOperationsProgramme, ComparesWhatMakesTheJob)
{
    using Units = measures::vxUnitsFactory::Units;
    // Makes new data on each call, so that equal content in another object is tested too. Only the
    // last number of the second stream's marker follows the argument.
    const auto synchronize = [](std::uint64_t move)
    {
        return MakeAutoPointer<SynchronizationData>(
            SynchronizationData::Streams{{1, {10}}, {2, {20}}},
            SynchronizationData::StreamsSyncMarkers{{1, {{1, {10, 1}}, {2, {20, move}}}}});
    };
    // A new pair on each call, for the same reason.
    const auto startAt = [](std::size_t move)
    { return MakeAutoPointer<std::pair<std::int32_t, std::size_t>>(10, move); };
    const struct
    {
        const char* name;
        std::function<void(Programme&)> change;
        bool counts;
    } cases[] = {
        {"operations", [](Programme& other) { other.SetOperations({}); }, true},
        {"same units", [](Programme& other) { other.SetUnits(MakeAutoPointer<Units>(Units::Metric)); }, false},
        {"units", [](Programme& other) { other.SetUnits(MakeAutoPointer<Units>(Units::Inch)); }, true},
        {"no units", [](Programme& other) { other.SetUnits(nullptr); }, true},
        {"equal streams", [&](Programme& other) { other.SetSynchronizationData(synchronize(1)); }, false},
        {"streams", [&](Programme& other) { other.SetSynchronizationData(synchronize(2)); }, true},
        {"no streams", [](Programme& other) { other.SetSynchronizationData(nullptr); }, true},
        {"equal start", [&](Programme& other) { other.SetInitialPosition(startAt(1)); }, false},
        {"start", [&](Programme& other) { other.SetInitialPosition(startAt(2)); }, true},
        {"tools", [](Programme& other) { other.SetGlobalTools({cadcam::vxEnrichedTool()}); }, true},
        {"transforms", [](Programme& other) { other.SetGlobalTransforms({{u"Table", {}}}); }, true},
        {"initialisation", [](Programme& other) { other.SetInitializationBlock({nullptr}); }, false},
        {"warnings", [](Programme& other) { other.SetWarningMessages({u"w"}); }, false},
    };
    // Units, streams and start are set below, so that taking them away is a change. Tools,
    // transforms, initialisation and warnings are not set, so their lines fill them instead.
    Programme programme({MakeOperation()});
    programme.SetUnits(MakeAutoPointer<Units>(Units::Metric));
    programme.SetSynchronizationData(synchronize(1));
    programme.SetInitialPosition(startAt(1));
    for (const auto& [name, change, counts] : cases)
    {
        Programme other = programme;
        // Equal before the change, so a difference afterwards comes from the change alone.
        EXPECT_EQ(other, programme);
        change(other);
        EXPECT_EQ(other == programme, !counts) << name;
    }

    const Programme copy = programme;
    Programme& same = programme;
    programme = std::move(same);
    EXPECT_EQ(programme, copy) << "moved onto itself";

    // The operations are taken out, while the pointers to streams, units and start stay behind
    // too, so both programmes refer to the same objects.
    const Programme taken = std::move(programme);
    EXPECT_TRUE(programme.GetOperations().empty());
    EXPECT_EQ(programme.GetSynchronizationData(), taken.GetSynchronizationData()) << "both share it";
    EXPECT_EQ(programme.GetUnits(), taken.GetUnits());
    EXPECT_EQ(programme.GetInitialPosition(), taken.GetInitialPosition());
}

TEST(vxRovanOperationsSynchronizationData, ComparesSpindles)
{
    SynchronizationData::SpindleSyncInfo first;
    SynchronizationData::SpindleSyncInfo second;
    EXPECT_EQ(first, second);
    // One differing value in one spindle is enough to make the data unequal.
    second.hostValue = 1;
    EXPECT_NE(SynchronizationData({}, {}, {{1, first}}), SynchronizationData({}, {}, {{1, second}}));
    // Leaving the spindles out is the same as giving none.
    EXPECT_EQ(SynchronizationData({}, {}), SynchronizationData({}, {}, {}));

    // A NaN is not equal to itself, so a comparison by value fails for it. The data still equals
    // itself, which shows that one and the same object is accepted without a look at its values; a
    // copy holds the same NaN and is unequal.
    first.offset = std::numeric_limits<float>::quiet_NaN();
    const SynchronizationData broken({}, {}, {{1, first}});
    EXPECT_TRUE(broken == broken);
    EXPECT_FALSE(broken == SynchronizationData(broken));
}

} // namespace
