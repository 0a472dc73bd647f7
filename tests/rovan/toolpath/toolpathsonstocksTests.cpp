/*
 * Checks that toolpaths are drawn where the simulated tool has really cut. AxisFinder turns tip
 * positions wanted on the workpiece into axis values, MakeOperation makes a slot of them, and
 * CuttingHost runs it. Judge then measures how far points on the drawn cuts lie from the meshes
 * that are left, so the run has to come first. The tests after that follow parts from one holder
 * to another, look at which part a drawing is named after, and compare drawn points before and
 * after a run.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/toolpath/vxToolpathCoreManager.h>

#include <cadcam/values/vectors.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/rovan/verification/plugin/CuttingHost.h>

#include <gtest/gtest.h>

namespace
{

using tests::CuttingHost;
using Keeper = rovan::vxToolpathGraphicOpKeeper<float>;
using Point = Keeper::Point;
using Operation = vxRovanCADCAMInputOperation;
using Units = measures::vxUnitsFactory::Units;

/// From a point to the nearest one of a triangle.
float GetDistance(const Point& point, const Point& a, const Point& b, const Point& c)
{
    // Drops the point onto the line and clamps the foot to the segment. From (0,0,0) to (10,0,0),
    // the point (12,3,0) gives a share of 1.2, clamped to 1, and a distance of about 3.6 to the
    // end. A segment without length gets share 0, which avoids a division by zero.
    const auto toLine = [&](const Point& from, const Point& to)
    {
        const Point way = to - from;
        const float square = GetSquaredLength(way);
        const float share = square > 0 ? std::clamp(Dot(point - from, way) / square, 0.0F, 1.0F) : 0;
        return GetLength(from + share * way - point);
    };
    // The point lies over the triangle if it is on the inner side of the three edges. The normal
    // comes from the same corners, so their winding doesn't matter.
    const Point normal = Cross(b - a, c - a);
    const bool isAbove = Dot(Cross(b - a, point - a), normal) >= 0 && Dot(Cross(c - b, point - b), normal) >= 0 &&
                         Dot(Cross(a - c, point - c), normal) >= 0;
    // A triangle without area passes the test above, since its products are zero, but has no
    // normal to divide by. It is measured by its edges instead.
    if (isAbove && GetLength(normal) > 0)
        return std::abs(Dot(point - a, normal)) / GetLength(normal);
    return std::min({toLine(a, b), toLine(b, c), toLine(c, a)});
}

float GetDistance(const Point& point, const cadcam::vxTMesh<float>& mesh)
{
    // Larger than distances expected here, and what an empty mesh returns. Every triangle is
    // visited for every point, which is affordable for the few points that are measured.
    float smallest = 1e9F;
    for (const auto& triangle : mesh.GetTriangles())
        smallest = std::min(smallest,
                            GetDistance(point,
                                        mesh.GetPoints()[triangle.points[0]],
                                        mesh.GetPoints()[triangle.points[1]],
                                        mesh.GetPoints()[triangle.points[2]]));
    return smallest;
}

/// How far the ways of all cuts lie from the surfaces that they have left, where they have gone through a stock.
class Judge
{
public:
    // Does all the measuring while it is constructed, so the host must already have run. The
    // machine is reached through m_toolpaths, which therefore has to be declared before m_machine.
    // The cast throws if the manager is of another type.
    explicit Judge(CuttingHost& host)
        : m_toolpaths(dynamic_cast<tpgraphic::vxToolpathCoreManager&>(*host.host.facade.GetToolpathManager())),
          m_machine(m_toolpaths.GetSimulation()->GetKinematicsProcessor())
    {
        EXPECT_TRUE(m_toolpaths.EnsureToolpathGraphic());
        // A stock takes part if the machine has an object of its name, because its place is looked
        // up by that name later on.
        for (int index = 0; index < static_cast<int>(host.GetService().GetVerificationCount()); ++index)
            if (const misc::vxstring stock = host.GetService().GetVerificationName(index);
                m_machine.GetObjectMap().contains(stock))
                Measure(stock, *host.GetService().GetStockMesh(index, {}));
    }

    // Stays 0 when nothing was measured, so a test should also check GetCount, or it would pass
    // without a single point.
    [[nodiscard]] float GetLargestDistance() const noexcept { return m_largest; }
    [[nodiscard]] int GetCount() const noexcept { return m_count; }

private:
    /// Toolpaths that are drawn beside it.
    void Measure(const misc::vxstring& stock, const cadcam::vxTMesh<float>& mesh)
    {
        for (const tpgraphic::JobToolpath& toolpath : m_toolpaths.GetToolpaths())
        {
            const misc::vxstring target = m_toolpaths.GetTargetName(toolpath);
            // Compares the parents by address: a toolpath counts for a stock if both hang on the
            // same object of the machine.
            if (target.empty() || m_machine.GetParentObject(target).Get() != m_machine.GetParentObject(stock).Get())
                continue;
            // Leads from the target's coordinates to those of the stock, in which the mesh is
            // given.
            const auto place = m_machine.GetRelativeObjectTransform(target, stock);
            // Adding to the index rather than subtracting from the size keeps an operation without
            // points from wrapping around. The move type at a point is taken for the way that
            // starts there. Three points within each way are measured and its ends are left out,
            // so one cut adds at most 3 to the count.
            for (const Keeper& operation : *toolpath.graphic->GetOperationsVectorPtr())
                for (std::size_t point = 0; point + 1 < operation.GetPointsPtr()->size(); ++point)
                    if (IsCut(operation, point))
                        for (const float share : {0.1F, 0.5F, 0.9F})
                            Measure(Transform((1 - share) * operation.GetPoint(point) +
                                                  share * operation.GetPoint(point + 1),
                                              place),
                                    mesh);
        }
    }

    void Measure(const Point& point, const cadcam::vxTMesh<float>& mesh)
    {
        // A box of no size around the point. Points outside the mesh's box are neither measured
        // nor counted, as the tool was not in the stock there.
        const auto box = mesh.GetBoundingBox();
        if (!box.Intersects({point, point}))
            return;
        m_largest = std::max(m_largest, GetDistance(point, mesh));
        ++m_count;
    }

    static bool IsCut(const Keeper& operation, std::size_t point)
    {
        return operation.GetMoveType(point) == Keeper::MoveType::CONTOUR_MOVE;
    }

    // Takes the point by value, because its own Transform changes it in place.
    static Point Transform(Point point, const rovan::mkdKinematicObject::Matrix& place)
    {
        point.Transform(place);
        return point;
    }

    // Both are references into the host, which has to outlive the judge.
    tpgraphic::vxToolpathCoreManager& m_toolpaths;
    const rovan::vxMachineKinematicsProcessor& m_machine;
    float m_largest = 0;
    int m_count = 0;
};

/// A slot through the middle of a stock, square to the tool.
struct Slot
{
    const char* machine;
    std::vector<misc::vxstring> linearAxes;
    std::vector<misc::vxstring> rotaryAxes;
    // One for each rotary axis and in the same order, as the two lists are read with a common
    // index.
    std::vector<float> angles;
    Point middle;
    bool turns = false; ///< the part, while it is cut
    Point ledPoint = {};

    // Used by the test framework to name the slot when a test fails.
    friend std::ostream& operator<<(std::ostream& out, const Slot& slot)
    {
        return out << slot.machine << " " << testing::PrintToString(slot.angles);
    }
};

/// Finds out how a machine has to stand.
class AxisFinder
{
public:
    AxisFinder(const Slot& slot, Units units)
        : m_simulation(slot.machine), m_linearAxes(slot.linearAxes), m_angles(slot.angles)
    {
        // A job with a single move is enough to bring the machine up with a tool in the wanted
        // units. The rotary axes are set after loading and then stay, as the methods below move
        // just the linear ones.
        tests::SampleJob job{slot.machine, slot.linearAxes, {{{0, 0, 0}}}};
        m_simulation.shell.LoadOperations(tests::MakeOperations(job), units, {}, nullptr);
        for (std::size_t axis = 0; axis < m_angles.size(); ++axis)
            GetMachine().SetAxisValue(slot.rotaryAxes[axis], m_angles[axis], true);
    }

    /// As seen from the workpiece.
    [[nodiscard]] Point GetToolAxis()
    {
        // The third column of the matrix is the tool's own Z direction. It depends on the rotation
        // and not on where the linear axes stand.
        const auto place = GetMachine().GetRelativeObjectTransform(u"tool", u"workpiece");
        return {place(0, 2), place(1, 2), place(2, 2)};
    }

    /// Takes the tool's tip there: linear axes go along with it, or against it.
    [[nodiscard]] std::vector<float> Find(const Point& tip)
    {
        // The tip with the linear axes at zero, from which the steps below are measured. The three
        // values fit machines with up to three linear axes.
        const Point start = GetTip({0, 0, 0});
        std::vector<float> values;
        for (std::size_t axis = 0; axis < m_linearAxes.size(); ++axis)
        {
            // Moves one axis by 100 with the others at zero, to see which way the tip goes.
            std::vector<float> step(m_linearAxes.size());
            step[axis] = 100;
            // The step is 100 long, so the product divided by 100 is the axis value. If the axis
            // runs against the tip and a target lies 30 further along X, the step is (-100,0,0)
            // and the value 30 * -100 / 100 = -30. This needs linear axes that are square to each
            // other.
            values.push_back(Dot(tip - start, GetTip(step) - start) / 100);
        }
        // Linear axes first, then the angles: MakeOperation lists the axis names in the same
        // order.
        values.insert(values.end(), m_angles.begin(), m_angles.end());
        return values;
    }

private:
    [[nodiscard]] rovan::vxMachineKinematicsProcessor& GetMachine()
    {
        return m_simulation.shell.GetKinematicsProcessor();
    }

    [[nodiscard]] Point GetTip(const std::vector<float>& values)
    {
        // Sets all linear axes on each call, so the result doesn't depend on calls before. The
        // machine is left standing there.
        for (std::size_t axis = 0; axis < m_linearAxes.size(); ++axis)
            GetMachine().SetAxisValue(m_linearAxes[axis], values[axis], true);
        return GetMachine().GetRelativeObjectTransform(u"tool", u"workpiece").GetTranslation();
    }

    tests::Simulation m_simulation;
    std::vector<misc::vxstring> m_linearAxes;
    std::vector<float> m_angles;
};

class ToolpathOnStock : public testing::TestWithParam<Slot>
{
protected:
    [[nodiscard]] static Operation MakeOperation(const Slot& slot, Units units)
    {
        AxisFinder finder(slot, units);
        const Point axis = finder.GetToolAxis();
        // Picks a direction that is not nearly parallel to the tool, since taking away its share
        // along the tool would otherwise leave almost nothing to normalise.
        const Point side = std::abs(axis.z) < 0.9F ? Point(0, 0, 1) : Point(1, 0, 0);
        // Square to the tool. For a tool along Z this is (1,0,0), and a middle of (0,0,100) gives
        // a cut from (-15,0,100) to (15,0,100).
        const Point across = cadcam::GetNormalized(side - Dot(side, axis) * axis);
        const Point start = slot.middle - 15.0F * across;

        const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        // Down along the tool, through the stock, and up again at the far end.
        for (const Point& tip :
             {start + 100.0F * axis, start, slot.middle + 15.0F * across, slot.middle + 15.0F * across + 100.0F * axis})
        {
            const std::vector<float> values = finder.Find(tip);
            vxEnrichedPostedMove move(values.size());
            for (std::size_t index = 0; index < values.size(); ++index)
                move.SetAxisValue(index, values[index]);
            move.SetTime(toolpath->empty() ? 0.0F : 1.0F);
            // Asked before the move is added, so a size of 2 means the third move, from the start
            // of the slot to its end. It is the one cut of the operation.
            move.SetMoveType(toolpath->size() == 2 ? vxEnrichedPostedMoveN::CONTOUR_MOVE
                                                   : vxEnrichedPostedMoveN::APPROACH_MOVE);
            toolpath->push_back(move);
        }
        // Must follow the order of the values from Find, as a move knows its axes by index.
        std::vector<misc::vxstring> axes = slot.linearAxes;
        axes.insert(axes.end(), slot.rotaryAxes.begin(), slot.rotaryAxes.end());
        const tests::Tool tool = tests::MakeEndMill(10);
        tool->SetUnits(units, true);
        Operation operation({}, axes, {cadcam::vxEnrichedTool(tool, u"tool", 1)}, {}, toolpath, u"Slot", 10);
        if (slot.turns)
            operation.SetStockTurningSpindleMode(u"stock", vxRovanOperationDefines::TurningSpindleMode::Turning);
        operation.SetToolsAndCustomToolPointsForToolpathRendering({{u"tool", slot.ledPoint}});
        return operation;
    }
};

TEST_P(ToolpathOnStock, LiesOnWhatIsLeft)
{
    for (const Units units : {measures::vxUnitsFactory::Metric, measures::vxUnitsFactory::Inch})
    {
        SCOPED_TRACE(units);
        // A new host for each unit, so that no stock or drawing is left over from the run before.
        CuttingHost host;
        host.host.facade.LoadMachineDefinition(tests::Host::GetMachineFile(GetParam().machine), nullptr);
        host.host.facade.LoadOperations({MakeOperation(GetParam(), units)}, units, nullptr, nullptr);
        host.Run();
        const Judge judge(host);
        // One cut with three measured points. Without this, a path drawn away from the stock would
        // go unnoticed, because the largest distance would stay 0.
        EXPECT_EQ(judge.GetCount(), 3);
        EXPECT_LT(judge.GetLargestDistance(), 0.01);
    }
}

// The mill3 slots differ only in the led point, so the drawn path has to lie on the cut with or
// without an offset. The last two compare a part held at an angle with one that turns while it is
// cut.
INSTANTIATE_TEST_SUITE_P(, ToolpathOnStock,
                         testing::Values(Slot{"mill3", {u"X", u"Y", u"Z"}, {}, {}, {0, 0, 100}},
                                         Slot{"mill3", {u"X", u"Y", u"Z"}, {}, {}, {0, 0, 100}, false, {0, 5, 4}},
                                         Slot{"trunnion5", {u"X", u"Y", u"Z"}, {u"A", u"C"}, {0, 30}, {0, 0, 85}},
                                         Slot{"trunnion5", {u"X", u"Y", u"Z"}, {u"A", u"C"}, {-35, 70}, {0, 0, 80}},
                                         Slot{"gantry5", {u"X", u"Y", u"Z"}, {u"C", u"A"}, {40, 25}, {0, 0, 100}},
                                         Slot{"millturn", {u"X", u"Y", u"Z"}, {u"C1"}, {50}, {20, 0, 30}},
                                         Slot{"millturn", {u"X", u"Y", u"Z"}, {u"C1"}, {0}, {20, 0, 30}, true}));

TEST(ToolpathsOnStocks, FollowPartsFromSpindleToSpindle)
{
    CuttingHost host({handover::MillFlats(1, "first")}, "millturn");
    host.host.facade.LoadOperationsProgramme(handover::MakeProgramme(), nullptr);
    host.Run();
    const Judge judge(host);
    // Three points for each of five cuts.
    EXPECT_EQ(judge.GetCount(), 5 * 3);
    EXPECT_LT(judge.GetLargestDistance(), 1e-4);
}

/// Two pallets stand on the same place, one after the other.
TEST(ToolpathsOnStocks, AreNamedAfterTheirParts)
{
    const tests::MachineFolder folder;
    folder.WriteTriangle("part.stl", 10);
    // Each pallet carries a part named after it, so the name of a drawing tells which pallet it
    // was made for.
    const auto makePallet = [](const std::string& name)
    {
        return "<head name=\"" + name + "\">" +
               tests::Geometry(name + "_part", R"(objtype="workpiece" geo="part.stl")") + "</head>";
    };
    folder.Write(
        R"(<axis id="X" type="translation" x="1" y="0" z="0"/><transform id="table" objtype="mountadapter"/>)" +
        tests::Geometry("tool", R"(objtype="tool")") + "<magazine>" + makePallet("A") + makePallet("B") +
        "</magazine>");
    tests::Host host;
    host.facade.LoadMachineDefinition(folder.GetPath(), nullptr);
    auto operations = tests::MakeOperations({"", {u"X"}, {{{0}, {1}}, {{2}, {3}}}});
    // The first operation gets A. The exchange leaves B behind for the ones that follow.
    for (const char16_t* pallet = u"A"; Operation & operation : operations)
    {
        operation.SetMountings({{u"table", std::exchange(pallet, u"B"), false}});
        // The job names the table and not a pallet, so it is the same for both operations.
        operation.SetToolJobs({{u"tool", u"table"}});
    }
    host.facade.LoadOperations(operations, Units::Metric, nullptr, nullptr);
    auto& toolpaths = *host.facade.GetToolpathManager();
    EXPECT_TRUE(toolpaths.EnsureToolpathGraphic());
    const auto graphics = toolpaths.GetGraphicsByAssociation();
    // The common job gives one drawing, and it is named after the part on the pallet that was
    // mounted last.
    ASSERT_EQ(graphics.size(), 1U);
    EXPECT_EQ(graphics.begin()->first.workpieceName, u"B_part");
}

std::vector<Point> GetPoints(CuttingHost& host)
{
    auto& toolpaths = *host.host.facade.GetToolpathManager();
    // Forces the drawing to be made again, so that the points belong to the present state of the
    // host and not to an earlier call.
    toolpaths.InvalidateToolpathGraphics();
    EXPECT_TRUE(toolpaths.EnsureToolpathGraphic());
    std::vector<Point> points;
    for (const auto& [job, graphic] : toolpaths.GetGraphicsByAssociation())
        for (const Keeper& operation : *graphic->GetOperationsVectorPtr())
            points.insert(points.end(), operation.GetPointsPtr()->begin(), operation.GetPointsPtr()->end());
    return points;
}

/// The sub spindle takes a part of a bar. The workpiece then stands further down the bar, but not what was milled
/// before.
TEST(ToolpathsOnStocks, StayWhereTheyAreWhenPartsGoOn)
{
    // Both holders stay mounted in the later operations. Taking the part differs in that the
    // second mounting names the first as the source of its stock; the third operation mounts both
    // again without a source.
    const handover::Mounting first(u"workpiece_transform", u"first_part", false);
    const handover::Mounting second(u"sub_workpiece_transform", u"second_part", false);
    handover::Mounting taken = second;
    taken.stockSource = u"workpiece_transform";
    std::vector<Operation> operations = {
        handover::MillFlats(1, "first"), handover::TakePart(2), handover::MillFlats(3, "first")};
    operations[1].SetMountings({first, taken});
    operations[2].SetMountings({first, second});

    CuttingHost host({operations.begin(), operations.end()}, "millturn");
    // Taken before the run and compared with the same points after it. Run must not shift what was
    // drawn, though the part changes its holder on the way, and so the comparison has no
    // tolerance.
    const std::vector<Point> before = GetPoints(host);
    host.Run();
    EXPECT_EQ(GetPoints(host), before);
}

} // namespace
