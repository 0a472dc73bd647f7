/*
 * Checks where work coordinate points are drawn and how far they are moved for the current
 * operation. The fixture connects a Picture to the view of a simulated mill; tests change the
 * position or the operation's points, and Look flushes the view and turns the picture into text
 * such as "path 10 ". That text holds the name of each object with a point and the x of its
 * transform.
 */
#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/shell/view/Picture.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using misc::vxstring;
using Point = vxRovanOperationDefines::WorkCoordinatePoint;

/// Each transform moves along x, by as much as it is given here.
Point NewPoint(const vxstring& name, const std::map<std::uint64_t, double>& transforms)
{
    Point point(name);
    // The key is the number of the move in its operation, counted from 1, from which the transform
    // holds.
    for (const auto& [move, x] : transforms)
        (*point.GetTransforms())[move][3] = x;
    return point;
}

/// A mill with a toolpath on its table, and another one on its head.
struct WorkCoordinatePoints : testing::Test
{
    WorkCoordinatePoints()
    {
        Add("toolpath", u"path", u"workpiece_transform");
        simulation.shell.GetView().ShowWorkCoordinatePoint(true);
        simulation.shell.GetView().SetGraphRepresentation(&picture);
    }

    void Add(const char* kind, const vxstring& name, const vxstring& parent)
    {
        rovan::vxRovanMachDef& machine = *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
        machine.AddObject(NewObject(kind, name), machine.GetKinematicObject(parent));
    }

    /// Where they are, and how far along x.
    std::string Look()
    {
        // The picture is read only after the flush, so that it shows the changes a test has just
        // made.
        simulation.shell.GetView().FlushGraphUpdates();
        std::ostringstream text;
        for (const auto& [name, transform] : picture.GetPoints())
            text << name.ToAscii() << " " << transform[3] << " ";
        return text.str();
    }

    Simulation simulation{"mill3"};
    Picture picture;
};

TEST_F(WorkCoordinatePoints, AreOnTheWorkpieceWithoutAnOperation)
{
    EXPECT_EQ(Look(), "workpiece 0 ");
    simulation.shell.GetView().ShowWorkCoordinatePoint(false);
    EXPECT_EQ(Look(), "");
}

TEST_F(WorkCoordinatePoints, FollowTheMovesThatAreDone)
{
    // Two operations, of two and four moves: numbers 3 to 6 are moves 1 to 4 of the second one.
    simulation.Place({"mill3", {u"X"}, {{{0}, {1}}, {{0}, {1}, {2}, {3}}}});
    SimulationPosition& position = simulation.shell.GetPosition();
    const struct
    {
        // A transform holds once its move is complete. Number 5 is move 3, so at half of it x is
        // still 10, and at its end 30. Before the first transform is reached, that one holds
        // already, as with move 4 and x 40; without transforms x is 0.
        std::map<std::uint64_t, double> transforms;
        std::uint32_t nciNr;
        double completion;
        const char* seen;
    } cases[] = {
        {{{1, 10}, {3, 30}}, 3, 1, "path 10 "},
        {{{1, 10}, {3, 30}}, 4, 1, "path 10 "},
        {{{1, 10}, {3, 30}}, 5, 0.5, "path 10 "},
        {{{1, 10}, {3, 30}}, 5, 1, "path 30 "},
        {{{1, 10}, {3, 30}}, 6, 0.5, "path 30 "},
        {{{4, 40}}, 3, 1, "path 40 "},
        {{}, 3, 1, "path 0 "},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(&each - cases);
        // Only the MovePlace part of the position is replaced here; the completion is set by
        // itself.
        static_cast<opCollection::MovePlace&>(position) =
            simulation.shell.GetProgramme()->GetMoveByNciNumber(each.nciNr);
        position.completion = each.completion;
        position.operation->workCoordinatePoints = {NewPoint(u"workpiece", each.transforms)};
        EXPECT_EQ(Look(), each.seen);
    }
}

TEST_F(WorkCoordinatePoints, BelongToPartsOrToolJobs)
{
    // The nest carries its own part, stock and toolpath, so that points have two parts to go to.
    Add("transform", u"nest", u"tool_transform");
    Add("workpiece", u"cube", u"nest");
    Add("stock", u"raw", u"nest");
    Add("toolpath", u"way", u"nest");
    simulation.Place({"mill3", {u"X"}, {{{0}, {1}}}});
    auto& operation = *simulation.shell.GetPosition().operation;
    const Point first = NewPoint(u"", {{1, 10}});
    const Point second = NewPoint(u"", {{1, 20}});
    const Point third = NewPoint(u"", {{1, 30}});
    const Point ofWorkpiece = NewPoint(u"workpiece", {{1, 40}});

    // Points without a name go to the parts in turn: the first to the cube, whose toolpath is
    // "way", the second to the workpiece with "path". The third is left out.
    operation.workCoordinatePoints = {first, second, third}; // more than there are workpieces
    EXPECT_EQ(Look(), "path 20 way 10 ");
    // The named point takes its own part first, and the nameless one goes to the part that is
    // left.
    operation.workCoordinatePoints = {ofWorkpiece, first};
    EXPECT_EQ(Look(), "path 40 way 10 ");

    vxRovanOperationDefines::ToolJob job(u"tool", u"cube");
    job.kinematicBranch = u"nest";
    job.workpieceName = u"cube";
    // With a tool job, only the toolpath of the job's branch gets a point, and a point may bear
    // the name of that branch.
    operation.toolJobs = {job};
    operation.workCoordinatePoints = {ofWorkpiece}; // of a part on which nothing is done
    EXPECT_EQ(Look(), "");
    operation.workCoordinatePoints = {NewPoint(u"nest", {{1, 50}})};
    EXPECT_EQ(Look(), "way 50 ");
    // Unlike the point with a transform above, one without transforms doesn't keep the job's
    // toolpath from being shown, at x 0.
    operation.workCoordinatePoints = {NewPoint(u"workpiece", {})};
    EXPECT_EQ(Look(), "way 0 ");
}

} // namespace
