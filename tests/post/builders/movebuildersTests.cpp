/*
 * Checks that move builders find axis values that bring the tool where the toolpath wants it. The
 * builders turn a toolpath move into candidates, and tests::PlaceTool calculates from their values
 * where the tool ends up, so poses are compared instead of angles, which may differ between
 * equally right solutions. Where an axis is free, the preferred or previous angle has to be taken
 * over without moving the tool. The last tests cover the data a move carries along and the folding
 * of a fixed third axis.
 */
#include <post/builders/FoldedMoveBuilder.h>
#include <post/builders/PoseSolver.h>
#include <post/builders/vx3axMoveBuilder.h>
#include <post/builders/vx4axRotaryMoveBuilder.h>
#include <post/builders/vx6axRotaryMoveBuilder.h>

#include <tests/post/kinematics/ForwardChain.h>

#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>

#include <gtest/gtest.h>

#include <bit>

namespace
{

using namespace post;
using enum RotaryAxis::Position;
using Point = vxMachDef::Point;

// None of these axes runs through the origin, so an offset that is forgotten or has the wrong sign
// moves the tip. DownC turns about the same line as C the other way round.
const RotaryAxis A = {.direction = {1, 0, 0}, .point = {0, 30, -120}};
const RotaryAxis B = {.direction = {0, 1, 0}, .point = {-15, 0, 80}};
const RotaryAxis C = {.direction = {0, 0, 1}, .point = {310, 250, 0}};
const RotaryAxis DownC = {.direction = {0, 0, -1}, .point = {310, 250, 0}};

PostingSetup MakeSetup()
{
    return {.parameters = vxQDLParam(measures::vxUnitsFactory::Metric), .toolLength = 70};
}

/// Where a move brings the tool, and the side of it that is along x on the spindle.
tests::ToolPose GetPose(const vxMachDef& machine, const vxPostedMove& move)
{
    // The tool length has to be the one the builders got from MakeSetup, or the tip would be off
    // by the difference.
    return tests::PlaceTool(machine, MakeSetup().toolLength, move.GetPoint(), move.GetAngles());
}

void ExpectSamePose(const tests::ToolPose& left, const tests::ToolPose& right, const std::string& name)
{
    // Tip, tool direction and saw are compared separately, as a wrong turn about the tool's own
    // axis shows in the saw alone.
    EXPECT_LT(GetLength(left.tip - right.tip), 1e-9) << name;
    EXPECT_LT(GetLength(left.direction - right.direction), 1e-9) << name;
    EXPECT_LT(GetLength(left.saw - right.saw), 1e-9) << name;
}

TEST(vx4axRotaryMoveBuilderTest, StartAtThePreferredAngleWhereAnyIsRight)
{
    PostingSetup setup = MakeSetup();
    setup.parameters.preferredStartAngle = 40;
    const cadcam::vx3axMove upright(Point{10, 20, 30});
    // The setup is captured by reference and a builder is made for each call, so the switch set
    // further down takes effect.
    const auto getAngle = [&](const RotaryAxis& axis)
    { return vx4axRotaryMoveBuilder(vx4axMachDef(Table, axis), setup).BuildCandidate(upright, {}).GetAngles()[0]; };
    EXPECT_EQ(getAngle(C), 0);
    setup.parameters.startRotationAngleEnable = true;
    EXPECT_EQ(getAngle(C), 40);
    // A tilts the tool, so an upright tool leaves it no choice but 0, whatever is preferred.
    EXPECT_EQ(getAngle(A), 0);
}

TEST(PoseSolverTest, GiveFreeAxesTheAngleThatIsAskedFor)
{
    PostingSetup setup = MakeSetup();
    setup.parameters.startAngleType = vxQDLParam::FirstSolution;
    setup.parameters.preferredStartAngle = 40;
    const vx5axMachDef machine(vx5axMachDef::TableHead, {C, B});
    const auto solver = MakePoseSolver(machine, setup);
    const cadcam::vx3axMove upright(Point{10, 20, 30});
    const cadcam::vx3axMove tilted(Point{10, 20, 30}, Point{0.6, 0, 0.8});

    // With the tool upright, B is 0 and C is parallel to the tool, so any angle of C is right.
    PostedStep move = solver->Solve(upright, {})[0];
    ASSERT_EQ(move.GetAngleState(), AngleState::FirstAngleFree);
    solver->ApplyPreferredStartAngle(move);
    EXPECT_EQ(move.GetAngles()[0], 40);
    // Turning the table by 40 carries the workpiece along, so the linear values have to be
    // calculated anew for the tip to stay on its point.
    EXPECT_LT(GetLength(GetPose(machine, move).tip - upright.GetPosition()), 1e-9);

    // The tilted tool fixes both angles, so the preferred one must not be applied to this move.
    PostedStep previous = solver->Solve(tilted, {})[0];
    const PostedStep unchanged = previous;
    solver->ApplyPreferredStartAngle(previous);
    EXPECT_EQ(previous.GetAngles()[0], unchanged.GetAngles()[0]);
    // Set by hand to an angle that no solution here would give by chance, so that the free axis
    // can only have it from the previous move.
    previous.GetAngles()[0] = -75;
    solver->ResolveFreeAngle(previous, move);
    EXPECT_EQ(move.GetAngles()[0], -75);
    // Once resolved, the angle counts as fixed, while the preferred one above could still be
    // replaced.
    EXPECT_EQ(move.GetAngleState(), AngleState::Determined);
    EXPECT_LT(GetLength(GetPose(machine, move).tip - upright.GetPosition()), 1e-9);
}

TEST(vx5axRotaryMoveBuilderTest, TurnSawsTheWayTheyCut)
{
    // The saw points about 126.87 degrees from x, which is neither a right angle nor its own
    // mirror image. A wrong sign or half a turn too much would show.
    const cadcam::vx6axMove sawing{cadcam::vx5axMove(), Point{-0.6, 0.8, 0}};
    // DownC needs the opposite angle of C, and an axis that turns the table needs the opposite of
    // one that turns the head.
    for (const RotaryAxis& axis : {C, DownC})
        for (const auto type : {vx5axMachDef::HeadHead, vx5axMachDef::TableHead, vx5axMachDef::TableTable})
        {
            const vx5axMachDef machine(type, {axis, A});
            // Takes the second candidate, which has to reach the same pose with its own angles.
            const vxPosted5axMove move =
                vx5axRotaryMoveBuilder(machine, MakeSetup()).BuildCandidate(sawing, {}, true)[1];
            // The source move is a default one, so the tip is expected at the origin with the tool
            // upright.
            ExpectSamePose(GetPose(machine, move), {{}, {0, 0, 1}, {-0.6, 0.8, 0}}, std::to_string(type));
        }
}

/// The fixed axis may hold the saw at another angle, or tilt it.
TEST(FoldedMoveBuilderTest, TurnSawsTheWayTheyCut)
{
    const cadcam::vx6axMove sawing{cadcam::vx5axMove(), Point{-0.6, 0.8, 0}};
    // Held at 30 degrees, A tilts the tool and C turns the saw, and the two remaining axes have to
    // make up for either. At 0 the third axis changes nothing but still has its own point.
    for (const RotaryAxis& fixed : {A, C})
        for (const auto& positions : {std::array{Table, Head, Head}, {Head, Head, Head}, {Table, Table, Table}})
            for (const double angle : {0.0, 30.0})
            {
                RotaryAxis third = fixed;
                // Equal limits leave the axis a single angle, which is what allows it to be folded
                // into a machine with two axes.
                third.minimum = third.maximum = angle;
                const vx6axMachDef machine(positions, {C, A, third});
                const std::string name =
                    std::to_string(static_cast<int>(positions[0])) + " at " + std::to_string(angle);
                for (const vxPosted6axMove& move :
                     FoldedMoveBuilder(machine, MakeSetup()).BuildCandidate(sawing, {}, true))
                    ExpectSamePose(GetPose(machine, move), {{}, {0, 0, 1}, {-0.6, 0.8, 0}}, name);
            }
}

/// Two axes that turn about one line share the turn of the saw in any way.
TEST(vx6axRotaryMoveBuilderTest, ShareTheTurnOfASaw)
{
    using Positions = std::array<RotaryAxis::Position, 3>;
    const cadcam::vx6axMove sawing{cadcam::vx5axMove(cadcam::vxCNCMove(Point{10, 20, 30})), Point{-0.6, 0.8, 0}};
    const tests::ToolPose pose = {sawing.GetPosition(), {0, 0, 1}, {-0.6, 0.8, 0}};
    // From all axes on the head to all on the table, so that the parallel axes are found on the
    // same side as well as on different ones.
    for (const Positions& positions :
         {Positions{Head, Head, Head}, {Table, Head, Head}, {Table, Table, Head}, {Table, Table, Table}})
        for (const RotaryAxis& third : {C, DownC})
            for (const auto startType : {vxQDLParam::FirstSolution, vxQDLParam::ThirdSolution})
            {
                const std::string name = testing::PrintToString(positions) + testing::PrintToString(third.direction.z);
                // The upright tool keeps B at 0, so the first and third axis both turn about z and
                // only their combined turn is determined by the saw.
                const vx6axCSMachDef machine(positions, {1, 0, 0}, {C, B, third}, {.mode = vxMachDef::Contour});
                PostingSetup setup = MakeSetup();
                setup.parameters.startAngleType = startType;
                setup.parameters.preferredStartAngle = 40;
                const vx6axRotaryMoveBuilder builder(machine, setup);
                for (vxPosted6axMove& move : builder.BuildCandidate(sawing, {}, true))
                {
                    ASSERT_NE(move.GetAngleState(), AngleState::Determined);
                    // The start type says which of the two gets the 40, and the other takes the
                    // rest. With both on the head and both pointing up, 126.87 - 40 leaves 86.87
                    // degrees; with DownC as the third axis, one of the two angles changes its
                    // sign.
                    EXPECT_EQ(move.GetAngles()[startType == vxQDLParam::FirstSolution ? 0 : 2], 40) << name;
                    EXPECT_LT(GetLength(move.GetSawOrientation() - pose.saw), 1e-9);
                    // The points of the two axes may differ from that of B, so sharing the turn in
                    // another way must also adapt the linear values.
                    ExpectSamePose(GetPose(machine, move), pose, name);

                    vxPosted6axMove previous;
                    previous.GetAngles()[2] = -75;
                    // Here the third axis follows the previous move whatever the start type is,
                    // and the first has to take up the difference, or the saw would turn away.
                    builder.ResolveFreeAngle(previous, move);
                    EXPECT_EQ(move.GetAngles()[2], -75) << name;
                    ExpectSamePose(GetPose(machine, move), pose, name);
                }
            }
}

TEST(movebuildersTest, KeepWhatTheToolpathSays)
{
    const cadcam::vx5axMove source(
        cadcam::vxCNCMove(Point{1, 2, 3}, Point{0, 0, 1}, 800, true),
        {.firstPoint = {4, 5, 6}, .secondPoint = {0, 1, 0}, .value = 7.5, .hasPoints = true});
    // These notes don't come from the toolpath move, but end up in the same posted move: the index
    // goes to valueB, next to the points and the value of the source.
    const MoveNotes notes = {.type = vxPostedMove::Retract, .index = 12, .isInserted = true, .flag1 = true};
    const vxPosted3axMove move = vx3axMoveBuilder(vx3axMachDef(), MakeSetup()).CastToPostedMove(source, notes);
    EXPECT_EQ(move.GetFeedRate(), 800);
    EXPECT_TRUE(move.IsRapid() && move.GetFlag1());
    EXPECT_EQ(move.GetMoveType(), vxPostedMove::Retract);
    // valueA is an integer of 64 bits, so 7.5 is stored as its bit pattern and not rounded to 7.
    const vxExtendedPostedMove data = {.firstPoint = {4, 5, 6},
                                       .secondPoint = {0, 1, 0},
                                       .valueA = std::bit_cast<std::uint64_t>(7.5),
                                       .valueB = 12,
                                       .isFirstPointSet = true,
                                       .isInserted = true};
    EXPECT_EQ(move.GetExtendedData(), data);

    const vx3axMoveBuilder builder(vx3axMachDef(), MakeSetup());
    EXPECT_TRUE(builder.CastToPostedMove(source, {.hasExtendedData = false}).IsExtendedDataMissing());
}

/// What lies on the workpiece transform turns with it, and so needs no other treatment.
TEST(foldthirdaxisTest, TurnTheWorkpieceTransform)
{
    // The axis stands at 30 degrees and lies away from the origin, so folding has to include a
    // shift as well as a turn.
    const RotaryAxis fixed = {.direction = {0, 0, 1}, .point = {50, 0, 0}, .minimum = 30, .maximum = 30};
    vx6axMachDef machine({Table, Head, Table}, {A, B, fixed});
    // The first pass leaves the machine without a transform of its own, the second adds a shift,
    // which has to be combined with the turn in the right order.
    for (const auto& transform : {tests::Matrix(), tests::Matrix::CreateTranslation({5, 6, 7})})
    {
        if (transform != tests::Matrix())
            machine.SetTransforms({.workpiece = misc::MakeAutoPointer<tests::Matrix>(transform)});
        const FoldedMachine folded = FoldThirdAxis(machine);
        Point onPart = {10, 20, 30};
        Point onMachine = onPart;
        onPart.Transform(transform);
        // The folded machine must have a workpiece transform even if the original had none, as it
        // now holds the turn of the third axis.
        onMachine.Transform(*folded.machine.GetTransforms().workpiece);
        const std::array angles = {20., 40., 30.};
        const Point expected = vxMachDefUtils::GetMachinePoint(machine, {}, 70, onPart, angles);
        // The folded machine gets just the first two angles; the 30 degrees are already in the
        // point, so the linear values have to agree with those for all three.
        const Point values = vxMachDefUtils::GetMachinePoint5ax(folded.machine, {}, 70, onMachine, 20, 40);
        EXPECT_LT(GetLength(values - expected), 1e-9);
    }
}

} // namespace
