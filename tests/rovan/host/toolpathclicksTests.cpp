/*
 * Clicks beside the projected path of random jobs and checks that the host goes to a move whose
 * line lies there. The fixture loads two operations and shows their toolpath in four views. The
 * test turns and fits a view, lets Project work out the pixels of the moves, and aims beside one
 * of the lines. The view has to be fitted first, as Project reads its borders. GetDistance then
 * compares the picked way with the nearest one.
 */
#include "Host.h"

#include <rovan/toolpath/vxToolpathCoreManager.h>
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace
{

using namespace tests;
using Point = vxRovanView::Point;
using State = ObjectGroupVisualState;
using Group = ObjectGroupType;

constexpr int Width = 800;
constexpr int Height = 600;

/// A click on a toolpath, judged by a projection of its own.
struct ToolpathClicks : testing::TestWithParam<SampleJob>
{
    // The members below are made before this body runs, so the machine is already there.
    // Visibility is set with a view in focus, hence the loop; parts left visible in a view could
    // cover the path.
    ToolpathClicks()
    {
        vxIRovanViewService& service = host.facade.GetViewService();
        service.SetSceneSize(Width, Height);
        service.SetAnimationLength(0);
        host.Load(MakeJob());
        toolpaths.EnsureToolpathGraphic();
        for (int view = 0; view < 4; ++view)
        {
            service.FocusView(view);
            for (const Group group : {Group::Geometries,
                                      Group::Tools,
                                      Group::Stock,
                                      Group::InitialStock,
                                      Group::Workpiece,
                                      Group::Fixture,
                                      Group::MachineHousing})
                service.SetObjectGroupVisualState(group, State::Hidden);
            service.SetObjectGroupVisualState(Group::Toolpath, State::Visible);
            service.ShowCompass(false); // it would hide what lies there
            service.ShowCube(false);
            service.ShowRuler(false);
        }
    }

    static vxRovanStartUpParams MakeParams()
    {
        vxRovanStartUpParams params = WithoutChecks();
        params.SetMultiviewEnabled(true);
        params.SetViewsLayout(4);
        return params;
    }

    /// Wanders about where the sample moves.
    static SampleJob MakeJob()
    {
        SampleJob job = GetParam();
        std::mt19937 random(3);
        std::uniform_real_distribution<float> share(0, 1);
        // Moves 1 and 2 span the range, so a sample needs three moves in its first operation. The
        // 10 added to the span also gives room to an axis that stands still between them: 20 and
        // 20 yield values from 20 to 30, 0 and 50 from 0 to 60.
        const auto first = job.operations[0][1];
        const auto last = job.operations[0][2];
        SampleJob::Moves moves;
        for (int move = 0; move < 30; ++move)
        {
            std::vector<float> values;
            for (std::size_t axis = 0; axis < first.size(); ++axis)
                values.push_back(first[axis] + share(random) * (last[axis] - first[axis] + 10));
            moves.push_back(values);
        }
        // The second operation runs back over the same lines, so a click there may lead to either
        // of the two.
        job.operations = {moves, moves};
        std::ranges::reverse(job.operations[1]);
        return job;
    }

    using Pixel = std::array<double, 2>;

    /// Where the moves end in the view that has the focus, in pixels of the whole picture.
    std::vector<std::vector<Pixel>> Project()
    {
        const vxRovanView view = host.facade.GetViewService().GetCurrentView();
        const auto& picture =
            dynamic_cast<vxRovanOwnContextGraphRepresentation&>(*host.facade.GetViewService().GetGraphRepresentation());
        const auto viewport = picture.GetFocusedArena().GetViewport();
        const auto normalize = [](const Point& v) { return 1 / GetLength(v) * v; };
        const Point toViewer = normalize(view.GetViewPoint() - view.GetSceneCenter());
        const Point right = normalize(Cross(view.GetUpDirection(), toViewer));
        // Worked out afresh, as the up direction of the view need not be square to the line of
        // sight.
        const Point up = Cross(toViewer, right);
        const auto& toolpath = toolpaths.GetToolpaths().front();
        // Recorded points are relative to the target of the toolpath, so its place comes first and
        // the transformation of the scene after it.
        const auto& place =
            toolpaths.GetSimulation()->GetKinematicsProcessor().GetObjectTransform(toolpaths.GetTargetName(toolpath));
        std::vector<std::vector<Pixel>> operations;
        for (const auto& operation : toolpath.recording.operations)
        {
            operations.emplace_back();
            for (Point point : *operation.points)
            {
                point.Transform(place);
                point.Transform(picture.GetFocusedArena().GetSceneTransformation());
                point = point - view.GetSceneCenter();
                // A parallel view needs no division by depth. With -100 at the left, 100 at the
                // right and the point at 50, x is 0.75, or 300 pixels into a viewport 400 wide.
                // The viewport is measured from the bottom of the picture, pixels from the top.
                const double x =
                    (Dot(point, right) - view.GetOrthoLeft()) / (view.GetOrthoRight() - view.GetOrthoLeft());
                const double y = (view.GetOrthoTop() - Dot(point, up)) / (view.GetOrthoTop() - view.GetOrthoBottom());
                operations.back().push_back(
                    {viewport.x + x * viewport.width, Height - viewport.y - viewport.height + y * viewport.height});
            }
        }
        return operations;
    }

    Host host{GetParam().machine, MakeParams()};
    tpgraphic::vxToolpathCoreManager& toolpaths =
        dynamic_cast<tpgraphic::vxToolpathCoreManager&>(*host.facade.GetToolpathManager());
};

// Measures to the stretch, not to the endless line through it. For (5, 3) beside (0, 0) to (4, 0)
// the share 20/16 is cut to 1, which gives 3.16, the distance to the end. A stretch without length
// counts as its start.
double GetDistance(const std::array<double, 2>& pixel, const std::array<double, 2>& start,
                   const std::array<double, 2>& end)
{
    const double wayX = end[0] - start[0];
    const double wayY = end[1] - start[1];
    const double length = wayX * wayX + wayY * wayY;
    const double share =
        length > 0 ? std::clamp(((pixel[0] - start[0]) * wayX + (pixel[1] - start[1]) * wayY) / length, 0.0, 1.0) : 0;
    return std::hypot(start[0] + share * wayX - pixel[0], start[1] + share * wayY - pixel[1]);
}

TEST_P(ToolpathClicks, LeadToTheMoveThatIsSeenThere)
{
    vxIRovanViewService& service = host.facade.GetViewService();
    std::mt19937 random(5);
    std::uniform_real_distribution<double> offset(-3, 3);
    for (int round = 0; round < 12; ++round)
    {
        SCOPED_TRACE(round);
        service.FocusView(round % 4);
        vxRovanView view = service.GetCurrentView();
        view.SetNewViewPoint({std::sin(static_cast<float>(round)), std::cos(static_cast<float>(round)), 0.7F});
        service.SetCurrentView(view);
        service.FitToScreen();

        const auto operations = Project();
        const auto& seen = operations[random() % 2];
        const std::size_t aim = random() % (seen.size() - 1);
        const double share = std::uniform_real_distribution<>(0, 1)(random);
        // Both axes use the same share, which keeps the aim on the line, but draw offsets of their
        // own.
        const auto mix = [&](std::size_t axis)
        { return std::floor(std::lerp(seen[aim][axis], seen[aim + 1][axis], share) + offset(random)); };
        const std::array<double, 2> pixel{mix(0), mix(1)};
        const std::array<double, 2> middle{pixel[0] + 0.5, pixel[1] + 0.5};

        Point point;
        Point end;
        ASSERT_TRUE(service.PickMousePositionFromToolpath(
            static_cast<std::int32_t>(pixel[0]), static_cast<std::int32_t>(pixel[1]), point, end));
        host.facade.PickToolpathPoint(point, end);
        // Numbers start at 1 and run on through both operations, which are equally long. With 30
        // moves in each, number 35 becomes index 34, which is operation 1, move 4.
        const auto number = host.facade.GetCurrentMove()->GetNciNr() - 1;
        const std::size_t operation = number / seen.size();
        const std::size_t move = number % seen.size();

        double nearest = 1e9;
        double picked = 1e9; // of the ways that meet where the move ends
        for (std::size_t index = 0; index < operations.size(); ++index)
            for (std::size_t next = 1; next < operations[index].size(); ++next)
            {
                const double distance = GetDistance(middle, operations[index][next - 1], operations[index][next]);
                nearest = std::min(nearest, distance);
                // A click near the end of a move may belong to the way that leads there or to the
                // one that leaves it. Move 0 has just the latter within its operation.
                if (index == operation && (next == move || next == move + 1))
                    picked = std::min(picked, distance);
            }
        EXPECT_LT(picked, nearest + 1.5);
    }
}

INSTANTIATE_TEST_SUITE_P(Machines, ToolpathClicks, testing::ValuesIn(sampleJobs),
                         [](const auto& info) { return std::string(info.param.machine); });

} // namespace
