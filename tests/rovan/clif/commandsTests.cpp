/*
 * Pins down how CLIF commands compare, how they announce their kind to a visitor, and what their
 * constructors and moves leave behind. One sample of each kind, in the order of the kind numbers,
 * serves the broad checks; tables of left and right commands then single out one property at a
 * time and say whether it counts. Equality is by value, with a few properties ignored, a tolerance
 * for arc normals, and a shortcut for an object compared with itself, which shows only when a
 * value is not a number.
 */
#include <rovan/clif/vxCLIFCommandComparator.h>

#include <tests/support/CLIFCommands.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using misc::MakeAutoPointer;
using misc::vxstring;
using AxisValues = vxCLIFMoveCommand::AxisValues;
using Jaws = vxCLIFChuckJawsStateChangeCommand;
using KeepParts = vxCLIFKeepPartsCommand;
using Transform = vxCLIFToolpathTransformCommand;
using Comparator = vxCLIFCommandComparator;
using Command = misc::vxAutoPointer<vxCLIFCommand>;

constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();

TEST(CLIFCommands, AreEqualToTheirOwnKindOnly)
{
    const auto commands = tests::MakeOneOfEachKind();
    // A second set of separate objects, so that the matches on the diagonal come from equal
    // contents and not from equal pointers. The samples have to stay in the order of their kinds,
    // which start at 1: the sample at index 0 has kind 1.
    const auto copies = tests::MakeOneOfEachKind();
    for (std::size_t left = 0; left < commands.size(); ++left)
    {
        EXPECT_EQ(static_cast<std::size_t>(commands[left].command->GetKind()), left + 1);
        for (std::size_t right = 0; right < copies.size(); ++right)
            EXPECT_EQ(Comparator::Compare(commands[left].command, copies[right].command), left == right)
                << commands[left].className << ' ' << copies[right].className;
    }
    // Two empty pointers are equal, and an empty one differs from a command on either side.
    EXPECT_TRUE(Comparator::Compare(Command(), Command()));
    EXPECT_FALSE(Comparator::Compare(commands[0].command, Command()));
    EXPECT_FALSE(Comparator::Compare(Command(), commands[0].command));
}

/// Tells which Visit was called by the number of its kind; the others can't be told apart by it.
struct KindTeller final : vxCLIFCommandVisitor
{
    using vxCLIFCommandVisitor::Visit;
    void Visit(const vxCLIFCloneCommand&) override { kind = 18; }
    void Visit(const vxCLIFRTCPCommand&) override { kind = 17; }
    void Visit(const vxCLIFToolpathTransformCommand&) override { kind = 16; }
    void Visit(const vxCLIFRegisterMachinePositionCommand&) override { kind = 14; }
    void Visit(const vxCLIFAliasCommand&) override { kind = 13; }
    void Visit(const vxCLIFChuckJawsStateChangeCommand&) override { kind = 12; }
    void Visit(const vxCLIFChuckJawsClampDirectionCommand&) override { kind = 19; }
    void Visit(const vxCLIFKeepPartsCommand&) override { kind = 11; }
    void Visit(const vxCLIFDwellCommand&) override { kind = 15; }
    void Visit(const vxCLIFStopCommand&) override { kind = 10; }
    void Visit(const vxCLIFSimulationStartCommand&) override { kind = 9; }
    void Visit(const vxCLIFCutterCompensationEndCommand&) override { kind = 8; }
    void Visit(const vxCLIFCutterCompensationStartCommand&) override { kind = 7; }
    void Visit(const vxCLIFToolPathArcMoveCommand&) override { kind = 2; }
    void Visit(const vxCLIFPartCoordinatesArcMoveCommand&) override { kind = 4; }
    void Visit(const vxCLIFRetractToMachineLimitsCommand&) override { kind = 6; }
    void Visit(const vxCLIFToolPathMoveCommand&) override { kind = 1; }
    void Visit(const vxCLIFPartCoordinatesMoveCommand&) override { kind = 3; }
    void Visit(const vxCLIFPostedMoveCommand&) override { kind = 5; }

    // Kinds start at 1, so 0 means that no override was called.
    std::size_t kind = 0;
};

TEST(CLIFCommands, TellVisitorsTheirKind)
{
    std::size_t expected = 0;
    for (const auto& [name, command] : tests::MakeOneOfEachKind())
    {
        // A new teller for each command keeps the kind of the previous one from standing in for a
        // call that never came.
        KindTeller teller;
        command->AcceptVisitor(teller);
        EXPECT_EQ(teller.kind, ++expected) << name;
    }
}

// Builds a move in which only the id and the feed rate vary. The id may be given as a number or as
// a text.
vxCLIFPostedMoveCommand MakeMove(const vxCLIFMoveCommand::Id& id, float feedRate = 1)
{
    return {AxisValues{{u"X", 1}}, id, u"", false, feedRate, 0, 0, false};
}

TEST(CLIFCommands, HaveBlockNumbers)
{
    // The text of an id is kept as given, while its number is read from the front: blanks are
    // skipped and reading stops at the first character that is no digit, so u"15a" gives 15.
    // Without digits there the number is -1, the same as for a genuine id of -1.
    const struct
    {
        vxCLIFMoveCommand::Id id;
        const char16_t* text;
        int number;
    } cases[] = {{42, u"42", 42},
                 {-7, u"-7", -7},
                 {-1, u"-1", -1},
                 {u"", u"", -1},
                 {u" 15", u" 15", 15},
                 {u"15a", u"15a", 15},
                 {u"a15", u"a15", -1}};
    for (const auto& [id, text, number] : cases)
    {
        EXPECT_EQ(MakeMove(id).GetId(), text);
        EXPECT_EQ(MakeMove(id).GetBlkNumber(), number) << vxstring(text).ToAscii();
    }
}

// The changeable part of an arc command. The defaults let a case name just the field it is about,
// and the conversion below lets an Arc stand in the table where a Command is expected. An empty
// radius, centre or normal means that the command has none.
struct Arc
{
    misc::vxAutoPointer<double> radius = {};
    misc::vxAutoPointer<vxCLIFArcMoveCommand::Point> center = {};
    misc::vxAutoPointer<vxCLIFArcMoveCommand::Point> normal = {};
    double adjustedRadius = 0;
    bool isClockwiseForced = false;
    std::uint32_t turns = 1;

    operator Command() const
    {
        return MakeAutoPointer<vxCLIFToolPathArcMoveCommand>(AxisValues(),
                                                             radius,
                                                             MakeAutoPointer<double>(adjustedRadius),
                                                             center,
                                                             normal,
                                                             isClockwiseForced,
                                                             u"",
                                                             1,
                                                             false,
                                                             1.0F,
                                                             turns);
    }
};

TEST(CLIFCommands, LeaveOutOfComparisonsWhatDoesNotCount)
{
    const auto number = [](double value) { return MakeAutoPointer<double>(value); };
    const auto point = [](double x) { return MakeAutoPointer<vxCLIFArcMoveCommand::Point>(x, 0.0, 0.0); };
    const auto jaws = [](const char16_t* set, int offset)
    { return Command(MakeAutoPointer<Jaws>(true, set, offset, u"", 1.0F, 2.0F, u"")); };
    const auto clamping = [](const char16_t* target, const std::vector<vxstring>& objects)
    { return Command(MakeAutoPointer<Jaws>(true, target, objects, AxisValues(), u"", 1.0F, 2.0F, u"")); };
    const auto matrix = [](double element)
    {
        cadcam::vxMatrix<double, 4, 4> elements;
        // One element is enough to make two matrices differ; the others are the same in every
        // matrix made here.
        elements[3] = element;
        return misc::MakeAutoPointer<cadcam::vxMatrix<double, 4, 4>>(elements);
    };
    const auto transform = [](const Transform::Transform& placed, bool maintains, bool isRelative)
    { return Command(MakeAutoPointer<Transform>(placed, maintains, isRelative)); };
    const auto broken = matrix(NotANumber);

    // Each row changes one thing. Centres are ignored once both arcs have a radius; without radii
    // they must match exactly, as the difference of 1e-15 shows. Normals have a tolerance: 1e-13
    // still passes and 2e-12 does not. The last row uses the same broken matrix on both sides and
    // still expects a difference, because its elements are compared and NaN never equals itself.
    const struct
    {
        const char* name;
        Command left;
        Command right;
        bool areEqual;
    } cases[] = {
        {"turns", Arc{.turns = 1}, Arc{.turns = 2}, true},
        {"adjusted radius", Arc{.adjustedRadius = 1}, Arc{.adjustedRadius = 2}, true},
        {"radius", Arc{.radius = number(1)}, Arc{.radius = number(2)}, false},
        {"one radius", Arc{.radius = number(1)}, Arc{}, false},
        {"centres beside radii", Arc{number(1), point(1)}, Arc{number(1), point(2)}, true},
        {"centres", Arc{.center = point(1)}, Arc{.center = point(1 + 1e-15)}, false},
        {"normals within tolerance", Arc{.normal = point(0)}, Arc{.normal = point(1e-13)}, true},
        {"normals", Arc{.normal = point(0)}, Arc{.normal = point(2e-12)}, false},
        {"one normal", Arc{.normal = point(0)}, Arc{}, false},
        {"clockwise", Arc{.isClockwiseForced = true}, Arc{}, false},
        {"revolving set and offset", jaws(u"A", 1), jaws(u"B", 2), true},
        {"clamp target", clamping(u"A", {}), clamping(u"B", {}), false},
        {"jaws", clamping(u"A", {u"J1"}), clamping(u"A", {u"J2"}), false},
        {"relative transform", transform(matrix(1), true, true), transform(matrix(1), true, false), true},
        {"maintained transform", transform(matrix(1), true, true), transform(matrix(1), false, true), false},
        {"transform", transform(matrix(1), true, true), transform(matrix(2), true, true), false},
        {"one transform", transform(matrix(1), true, true), transform({}, true, true), false},
        {"no number in a transform", transform(broken, true, true), transform(broken, true, true), false},
    };
    for (const auto& [name, left, right, areEqual] : cases)
    {
        EXPECT_EQ(Comparator::Compare(left, right), areEqual) << name;
        // The result must not depend on which command comes first, above all where only one side
        // has a value.
        EXPECT_EQ(Comparator::Compare(right, left), areEqual) << name;
    }

    // A feed rate that is not a number would make a move differ from everything. Compared with
    // itself it is still equal, since the same object needs no look at its fields; a copy has the
    // same fields but differs.
    const vxCLIFPostedMoveCommand endless = MakeMove(1, std::numeric_limits<float>::quiet_NaN());
    EXPECT_TRUE(Comparator::Compare(endless, endless));
    EXPECT_FALSE(Comparator::Compare(endless, vxCLIFPostedMoveCommand(endless)));
}

TEST(CLIFCommands, SetWhatTheirConstructorsDoNotTake)
{
    const vxCLIFRetractToMachineLimitsCommand retract(2, u"N5", u"up", 500);
    EXPECT_TRUE(retract.IsRapid());
    EXPECT_TRUE(retract.GetAxisValues().empty());
    EXPECT_EQ(retract.GetFeedRate(), 500);
    EXPECT_EQ(retract.GetTime(), 0);
    EXPECT_EQ(retract.GetComment(), u"up");
    EXPECT_EQ(retract.GetId(), u"N5");

    const KeepParts byLines(KeepParts::Lines{{{0, 0, 0}, {1, 0, 0}}}, u"S", true);
    // Asking one line of the copy for its bounding box must not make it differ from the original,
    // whatever the line may keep of the result.
    KeepParts measured = byLines;
    (void)measured.GetLines()[0].GetBoundingBox();
    EXPECT_EQ(measured, byLines);
    EXPECT_TRUE(byLines.GetPoints().empty());

    vxCLIFRegisterMachinePositionCommand position({{u"X", 1}});
    // Copied before the flag is set, so the flag alone makes the difference below.
    const auto fresh = position;
    EXPECT_FALSE(position.UseXMLInitialAxisValues());
    position.SetXMLInitialAxisValues(true);
    EXPECT_FALSE(position == fresh);
}

TEST(CLIFCommands, KeepTheirTextsWhenMovedFrom)
{
    Jaws jaws(true, u"clamp target", {u"first jaw"}, {}, u"a long comment", 1, 2, u"a long id");
    // The reference lets the object be moved onto itself without the same name on both sides. Its
    // jaw list must survive that.
    Jaws& same = jaws;
    jaws = std::move(same);
    EXPECT_EQ(jaws.GetJawObjects().size(), 1) << "moved onto itself";

    // A move takes the list of jaw objects away but leaves the texts readable in the source. Code
    // that still asks a moved command for its comment or target gets the old answer.
    const Jaws taken = std::move(jaws);
    EXPECT_EQ(jaws.GetClampTargetID(), u"clamp target");
    EXPECT_EQ(jaws.GetComment(), u"a long comment");
    EXPECT_TRUE(jaws.GetJawObjects().empty());
    EXPECT_EQ(taken.GetJawObjects(), (std::vector<vxstring>{u"first jaw"}));

    const auto radius = MakeAutoPointer<double>(3);
    vxCLIFToolPathArcMoveCommand arc({}, radius, {}, {}, {}, false, u"", 1, false, 1, 1);
    const vxCLIFToolPathArcMoveCommand copy = std::move(arc);
    // The radius is held by a pointer, and the source keeps it too instead of being left with an
    // empty one.
    EXPECT_EQ(arc.GetRadius(), radius);
    EXPECT_EQ(copy.GetRadius(), radius);
}

} // namespace
