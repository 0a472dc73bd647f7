/*
 * Posts toolpaths around a convex part and measures how deep the tool with its holder gets into it
 * on rapid moves and on the ways that posting adds. Part supplies surface points and normals, from
 * which toolpaths and, in some tests, the obstacle in the setup are made. FindDeepest replays the
 * posted steps through the machine's matrices and GetDepth compares each pose with the surface
 * points. PostAround joins that with the check that the cuts are made in order. The tests vary
 * where the rotary axes sit, their limits and stops, and the room that the slides have.
 */
#include <post/toolpaths/clearing.h>

#include <tests/post/toolpaths/ToolpathJudge.h>

#include <misc/numbers/angles.h>

#include <numbers>

namespace
{

using namespace post;
using tests::Point;
using enum vx5axMachDef::RotationType;

/// The upper half of an ellipsoid on a base.
class Part
{
public:
    explicit Part(const Point& halfAxes) : m_halfAxes(halfAxes)
    {
        // Takes 36 directions with 19 leans each, 684 points in all; at lean 0 the 36 coincide at
        // the top. GetDepth looks at these points and those of the base, nowhere else.
        for (int round = 0; round < 360; round += 10)
            for (int lean = 0; lean <= 90; lean += 5)
                m_surface.push_back(GetPoint(round, lean));
        // The base goes straight down from the rim to 30 below it. It stops short of height 0,
        // since the rim itself is already there as lean 90.
        for (int round = 0; round < 360; round += 10)
            for (int height = -30; height < 0; height += 5)
                m_surface.push_back(GetPoint(round, 90) + Point{0, 0, static_cast<double>(height)});
    }

    /// @param round about the z axis and the other one from it, in degrees
    [[nodiscard]] Point GetPoint(double round, double lean) const
    {
        const double turn = round * misc::RadiansPerDegree;
        // Lean 0 gives the top and lean 90 the rim, so GetPoint(0, 90) is (x half axis, 0, 0).
        // With half axes of 1 the result is a unit vector, which the indexing test uses for its
        // directions.
        const double radius = std::sin(lean * misc::RadiansPerDegree);
        return {m_halfAxes.x * radius * std::cos(turn),
                m_halfAxes.y * radius * std::sin(turn),
                m_halfAxes.z * std::cos(lean * misc::RadiansPerDegree)};
    }

    [[nodiscard]] Point GetNormal(const Point& point) const
    {
        // The normal of an ellipsoid follows the gradient of its equation, in which each
        // coordinate is divided by the square of its half axis. This holds for points on the
        // surface; the centre has no normal.
        const auto divide = [](double value, double halfAxis) { return value / halfAxis / halfAxis; };
        return cadcam::GetNormalized(
            Point{divide(point.x, m_halfAxes.x), divide(point.y, m_halfAxes.y), divide(point.z, m_halfAxes.z)});
    }

    [[nodiscard]] const std::vector<Point>& GetSurface() const noexcept { return m_surface; }

private:
    Point m_halfAxes;
    std::vector<Point> m_surface;
};

/// Of a ball mill in its holder, in the spindle.
/// @returns less than 0 beside it
double GetRadius(double height) noexcept
{
    constexpr double Ball = 5;
    // A negative radius makes the depth in GetDepth negative at whatever distance, so points below
    // the tip or above 200 never count. The 200 match the tool length in the setups of these
    // tests.
    if (height < 0 || height > 200)
        return -1;
    // The centre of the ball lies 5 above the tip: at height 2 it is 3 away, which leaves a radius
    // of sqrt(25 - 9) = 4.
    if (height < Ball)
        return std::sqrt(Ball * Ball - (Ball - height) * (Ball - height));
    return height < 15 ? Ball : height < 120 ? 32 : 48;
}

/// How deep the part reaches into the tool, and what holds it.
double GetDepth(const Part& part, const tests::ToolPose& tool)
{
    // Starting from 0 means that a tool that is clear reports 0, not how far away it is.
    double deepest = 0;
    for (const Point& point : part.GetSurface())
    {
        const Point way = point - tool.tip;
        const double height = Dot(way, tool.direction);
        // Depth is measured square to the tool axis, which needs a direction of length 1. A point
        // at height 50 and 30 from the axis is 32 - 30 = 2 deep.
        deepest = std::max(deepest, GetRadius(height) - GetLength(way - height * tool.direction));
    }
    return deepest;
}

/// Winds round the part five times, from its top or along its foot, or goes down its sides one after the other, with
/// rapid moves above it, or touches it on all sides, with rapid moves that just pass over it.
enum class Way
{
    FromTop,
    AlongFoot,
    DownSides,
    OverTop
};

cadcam::vxToolPath MakeToolpath(const Part& part, Way way)
{
    cadcam::vxToolPath toolpath;
    const auto add = [&](const Point& point, double lift)
    {
        const Point normal = part.GetNormal(point);
        // The lift decides the kind of move as well: anything above 0 makes it rapid and draws the
        // tool back another 30 along the normal.
        const bool isRapid = lift > 0;
        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
            cadcam::vxCNCMove(point + Point{0, 0, lift} + (isRapid ? 30 : 0) * normal, normal, 800, isRapid)));
    };
    // The spiral ends at lean 85 either way. From the top it crosses the whole surface in its five
    // turns, along the foot it only goes from 80 to 85.
    const double start = way == Way::FromTop ? 0 : 80;
    if (way == Way::OverTop)
        for (int side = 0; side < 8; ++side)
            for (const bool isAbove : {true, false, true})
            {
                // Steps of 110 degrees give eight different sides, with neighbours in the sequence
                // more than a quarter turn apart, so the axes have far to turn during the rapid
                // moves between them.
                const Point point = part.GetPoint(110 * side, 50);
                // The rapid moves run 20 above the top, whose height is the z of GetPoint(0, 0),
                // and keep the tilted direction of the contact below them.
                const double top = part.GetPoint(0, 0).z + 20;
                toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(
                    {point.x, point.y, isAbove ? top : point.z}, part.GetNormal(point), 800, isAbove)));
            }
    else if (way != Way::DownSides)
        for (int round = 0; round <= 5 * 360; round += 10)
            add(part.GetPoint(round, std::lerp(start, 85, round / 1800.0)), 0);
    else
        for (int side = 0; side < 8; ++side)
        {
            // Ten degrees of lean would not matter here as much as the side: it jumps by 130
            // degrees, and this rapid move has to bring the tool there from above the foot of the
            // previous side.
            add(part.GetPoint(130 * side, 30), 120);
            for (int down = 30; down <= 80; down += 5)
                add(part.GetPoint(130 * side, down), 0);
            add(part.GetPoint(130 * side, 80), 120);
        }
    return toolpath;
}

/// The deepest contact on rapid moves and on the ways that posting has put in.
double FindDeepest(const Part& part, const PostedSteps& steps, const vxMachDef& machine, const PostingSetup& setup)
{
    double deepest = 0;
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        const PostedStep& from = steps[index - 1];
        const PostedStep& to = steps[index];
        // Leaves out cuts between two moves of the toolpath, where the tool is meant to touch the
        // part. A pair counts as soon as one of its steps was inserted or its target is rapid.
        if (!from.IsInserted() && !to.IsInserted() && !to.IsRapid())
            continue;
        // Reads two angles from each step, so the machine must have at least two rotary axes.
        const double turn = std::max(std::abs(to.GetAngles()[0] - from.GetAngles()[0]),
                                     std::abs(to.GetAngles()[1] - from.GetAngles()[1]));
        // Divides the way so that neither axis turns more than 5 degrees from pose to pose: a turn
        // of 12 degrees gives 3 parts of 4 degrees, and no turn gives 1 part with its two ends.
        const int count = 1 + static_cast<int>(turn / 5);
        for (int number = 0; number <= count; ++number)
        {
            const double share = static_cast<double>(number) / count;
            const std::array angles = {std::lerp(from.GetAngles()[0], to.GetAngles()[0], share),
                                       std::lerp(from.GetAngles()[1], to.GetAngles()[1], share)};
            // Slides and rotary axes advance by the same share, as a machine moves between two
            // steps. The tip may then swing off the straight line between the ends, which the end
            // poses alone would not show.
            const Point values = (1 - share) * from.GetPoint() + share * to.GetPoint();
            deepest = std::max(deepest, GetDepth(part, tests::GetPose(machine, setup, values, angles)));
        }
    }
    return deepest;
}

/// Expects the tool to make all cuts, and to keep clear of the part on its ways round it.
void PostAround(const Part& part, const cadcam::vxToolPath& toolpath, const vxMachDef& machine,
                const PostingSetup& setup, PostedSteps& steps)
{
    // The steps go out through a parameter because the fatal assertions of GoogleTest need a
    // function that returns void. Callers wrap the call in ASSERT_NO_FATAL_FAILURE, since a fatal
    // failure ends only this function.
    ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
    constexpr double Anywhere = 1e6; // around the part
    // The wide path tolerance permits detours between cuts; order, tip and tool direction are
    // still checked tightly.
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup, {.path = Anywhere}));
    EXPECT_TRUE(std::ranges::none_of(steps, &PostedStep::MayTouchPart));
    EXPECT_LT(FindDeepest(part, steps, machine, setup), 0.1);
}

/// While axes turn back or over, neither tool nor holder nor spindle touches the part, however near to it the
/// parameters let them stay.
TEST(clearingTest, KeepsHoldersOutOfParts)
{
    constexpr double TableCentre = 150; // beside the part
    const RotaryAxis table = {.direction = {0, 0, 1}, .point = {TableCentre, 0, 0}, .minimum = -180, .maximum = 180};
    const RotaryAxis head = {.direction = {0, 0, 1}, .minimum = -180, .maximum = 180};
    const RotaryAxis tilt = {.direction = {1, 0, 0}, .minimum = -110, .maximum = 30};
    for (const Part& part : {Part({200, 40, 60}), Part({250, 120, 30})})
        for (const auto& machine : {vx5axMachDef(TableTable, {table, tilt}),
                                    vx5axMachDef(TableHead, {table, tilt}),
                                    vx5axMachDef(HeadHead, {head, tilt})})
            for (const auto way : {Way::FromTop, Way::AlongFoot, Way::DownSides})
            {
                SCOPED_TRACE(testing::Message() << "part as high as " << part.GetPoint(0, 0).z << ", type "
                                                << machine.GetRotationType() << ", way " << static_cast<int>(way));
                PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 200};
                // With the limits of the rotary axes in force, the five turns of a spiral, 1800
                // degrees, don't fit into a range of 360, so an axis has to turn back on the way.
                setup.parameters.machineLimits = vxQDLParam::RotationalLimits;
                // Far less than the radius of 32 or 48 that GetRadius gives above height 15, so
                // drawing back by this distance alone need not clear the part.
                setup.parameters.retractDistForLargeAngleChange = 10;
                // The obstacle has to exist before it can be extended, and is complete before the
                // solver is made from the setup.
                setup.obstacle.emplace();
                for (const Point& point : part.GetSurface())
                    setup.obstacle->Extend(point);
                const auto steps = PostToolpath(MakeToolpath(part, way), *MakePoseSolver(machine, setup), {});
                // Makes sure that the axes did turn back or over somewhere; without such steps the
                // depth below would say little.
                EXPECT_TRUE(std::ranges::any_of(
                    steps, [](const PostedStep& step) { return tests::IsRetract(step.GetMoveType()); }));
                EXPECT_LT(FindDeepest(part, steps, machine, setup), 1);
            }
}

/// Whatever the parameters say of rapid moves: where they pass near the part, the tool stays on its path.
TEST(clearingTest, KeepsUndividedRapidMovesOutOfParts)
{
    const Part part({200, 40, 60});
    const RotaryAxis turn = {.direction = {0, 0, 1}};
    const RotaryAxis tilt = {.direction = {1, 0, 0}, .point = {0, 0, 300}};
    for (const auto type : {TableTable, TableHead, HeadHead})
    {
        SCOPED_TRACE(type);
        const vx5axMachDef machine(type, {turn, tilt});
        PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 200};
        setup.parameters.interpolationRapidRateDistEnable = false;
        // No obstacle is put into the setup here, so what is known of the part comes from the
        // toolpath alone.
        const auto steps = PostToolpath(MakeToolpath(part, Way::OverTop), *MakePoseSolver(machine, setup), {});
        EXPECT_LT(FindDeepest(part, steps, machine, setup), 0.1);
    }
}

/// From plane to plane all around the part and on its top, several times.
TEST(clearingTest, TurnsIndexingAxesAboveParts)
{
    constexpr int Indexing = 15;
    const Part part({200, 120, 60});
    const RotaryAxis turn = {.direction = {0, 0, 1}, .minimum = -180, .maximum = 180, .isIndexing = true};
    const RotaryAxis tilt = {.direction = {1, 0, 0}, .minimum = -110, .maximum = 110, .isIndexing = true};
    for (const bool hasRapidMoves : {true, false})
        for (const auto type : {TableTable, TableHead, HeadHead})
        {
            SCOPED_TRACE(testing::Message() << "type " << type << ", rapid moves " << hasRapidMoves);
            const vx5axMachDef machine(type, {turn, tilt});
            PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 200};
            setup.parameters.machineLimits = vxQDLParam::AllLimits;
            cadcam::vxToolPath toolpath;
            for (int side = 0; side < 15; ++side)
            {
                // Each plane is 60 degrees further round, so 15 of them go round more than twice.
                // Every fourth has lean 0 and lies on the top, the others lean by 45; both angles
                // are multiples of 15.
                const double round = 4 * Indexing * side;
                const double lean = side % 4 == 3 ? 0 : 3 * Indexing;
                const Point direction = Part({1, 1, 1}).GetPoint(round, lean);
                const Point start = part.GetPoint(round, lean) + 10 * direction;
                // The second vector is level and at right angles to the direction of the tool, so
                // the cut of length 20 stays in its plane.
                const Point end = start + 20 * Part({1, 1, 1}).GetPoint(round + 90, 90);
                const auto add = [&](const Point& point, bool isRapid)
                {
                    // Without rapid moves the end of one cut is followed directly by the start of
                    // the next, and the way between the planes is left to posting.
                    if (!isRapid || hasRapidMoves)
                        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
                            cadcam::vxCNCMove(point + (isRapid ? 15 : 0) * direction, direction, 800, isRapid)));
                };
                add(start, true);
                add(start, false);
                add(end, false);
                add(end, true);
            }
            const auto steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
            // The remainder lies between -7.5 and 7.5, so an angle just below a stop is as good as
            // one just above. Inserted steps are held to this too.
            for (const PostedStep& step : steps)
                for (const double angle : step.GetAngles())
                    ASSERT_NEAR(std::remainder(angle, Indexing), 0, 1e-6);
            constexpr double Anywhere = 1000; // above the part
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup, {.path = Anywhere}));
            EXPECT_LT(FindDeepest(part, steps, machine, setup), 0.1);
        }
}

/// A head that only stands at right angles goes from one side of a part to the other. It can't turn half round in one
/// place: there is none from which it points away from the part all the time. It stays near, however far the slides go
/// and however little it is drawn back.
TEST(clearingTest, TakesIndexingHeadsRoundPartsInSeveralLegs)
{
    const Part part({200, 120, 60});
    // Stops at -180, -90, 0, 90 and 180 degrees.
    const auto stops = misc::MakeAutoPointer<misc::vxSteppingBasedDiscreteValueValidator>(-180, 180, 90);
    for (const auto& [reach, distance] : {std::pair{1500.0, 100.0}, {1e6, 100.0}, {1e6, 10.0}})
    {
        SCOPED_TRACE(testing::Message() << "slides go " << reach << ", drawn back by " << distance);
        // The table turns by no more than 10 degrees either way, so it can't bring the far side
        // round; the head has to go there itself.
        vx5axMachDef machine(
            TableHead,
            {{{.direction = {0, 0, 1}, .minimum = -10, .maximum = 10},
              {.direction = {0, 1, 0}, .minimum = -180, .maximum = 180, .isIndexing = true, .stops = stops}}});
        machine.SetTranslationLimits({-reach, -reach, -reach}, {reach, reach, reach});
        PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 200};
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        setup.parameters.retractDistForLargeAngleChange = distance;
        setup.obstacle.emplace();
        for (const Point& point : part.GetSurface())
            setup.obstacle->Extend(point);
        cadcam::vxToolPath toolpath;
        // The tool points along x, away from the part, and changes sides twice. The toolpath has
        // no rapid moves, so the whole way over is up to posting.
        for (const double side : {1.0, -1.0, 1.0})
            for (const double y : {-20.0, 20.0})
                toolpath.AddMove(
                    misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove({side * 200, y, 0}, {side, 0, 0}, 800)));
        PostedSteps steps;
        ASSERT_NO_FATAL_FAILURE(PostAround(part, toolpath, machine, setup, steps));
        for (const PostedStep& step : steps)
        {
            ASSERT_NEAR(std::remainder(step.GetAngles()[1], 90), 0, 1e-6);
            // With a reach of 1e6 the slide limits would let the tool go almost anywhere, so this
            // bound is what keeps its way short.
            ASSERT_LT(GetLength(step.GetPoint()), 700); // of which 200 are the part, and 200 the tool
        }
    }
}

/// From one side of the part to another, or to its top.
TEST(clearingTest, FindsWaysForIndexingAxesWithLittleRoom)
{
    const auto makeAxis = [](const Point& direction, double minimum, double maximum, double step) -> RotaryAxis
    {
        // Limits and stops are made from the same range.
        return {.direction = direction,
                .minimum = minimum,
                .maximum = maximum,
                .isIndexing = true,
                .stops = misc::MakeAutoPointer<misc::vxSteppingBasedDiscreteValueValidator>(minimum, maximum, step)};
    };
    const Point up = {0, 0, 1};
    RotaryAxis besidePart = makeAxis(up, -120, 150, 15);
    besidePart.point = {-14, 26, 0};
    const struct
    {
        const char* name;
        vx5axMachDef machine;
        // These are the limits of the slides. In the lathe case both y limits are 0, and the holes
        // at (-69.28, -40) and (69.28, 40) lie 80 from the axis at 210 and 30 degrees, so the
        // table has to turn by 180 degrees between them.
        Point minimum;
        Point maximum;
        Part part;
        // The directions fit the stops of the axes: (0.5, -0.8660254, 0), for one, lies at -60
        // degrees about z, which is a multiple of 15.
        std::vector<std::array<Point, 2>> cuts; ///< where each one is, and the direction of its tool
    } cases[] = {{"a head that has to stand upright on the way",
                  {HeadHead, {makeAxis(up, -180, 90, 45), makeAxis({1, 0, 0}, -180, 0, 90)}},
                  {-1e5, -1e5, -1e5},
                  {1e5, 1e5, 1e5},
                  Part({200, 120, 60}),
                  {{{{0, -120, 0}, {0, -1, 0}}}, {{{0, 120, 0}, {0, 1, 0}}}}},
                 {"a table that takes a hole out of reach unless it turns",
                  {TableHead, {makeAxis(up, -360, 360, 90), makeAxis({0, 1, 0}, 0, 90, 90)}},
                  {-50, -50, -100},
                  {600, 50, 600},
                  Part({200, 120, 60}),
                  {{{{0, 120, 0}, {0, 1, 0}}}, {{{100, 0, 52}, up}}}},
                 {"a table that turns the long way round, with the head at its end",
                  {TableHead, {besidePart, makeAxis({1, 0, 0}, -180, 0, 90)}},
                  {-114, -71, -47},
                  {243, 575, 341},
                  Part({35, 187, 65}),
                  {{{{-35, 187, 20}, {-0.9659258, 0.2588190, 0}}},
                   {{{32, 159, 65}, up}},
                   {{{-31, 44, 65}, up}},
                   {{{35, -187, 60}, {0.5, -0.8660254, 0}}}}},
                 {"a table that ends before it has the top of the part up",
                  {TableHead, {makeAxis({1, 0, 0}, -30, 330, 15), makeAxis({0, 1, 0}, -90, 90, 45)}},
                  {-450, -250, -250},
                  {450, 250, 250},
                  Part({200, 120, 70}),
                  {{{{230, -30, -10}, {0.7071068, -0.6830127, -0.1830127}}},
                   {{{-230, -30, -10}, {-0.7071068, -0.6830127, -0.1830127}}}}},
                 {"a lathe without a slide across, whose spindle has to turn between two holes in the face",
                  {TableHead, {makeAxis(up, -360, 360, 15), makeAxis({0, 1, 0}, 0, 90, 90)}},
                  {0, 0, -200},
                  {400, 0, 500},
                  Part({120, 120, 60}),
                  {{{{-69.2820323, -40, 60}, up}}, {{{69.2820323, 40, 60}, up}}}},
                 {"a head that gets to the other side over the top, the longer way round",
                  {TableHead, {makeAxis(up, -15, 15, 15), makeAxis({1, 0, 0}, -180, 180, 15)}},
                  {-330, -570, -180},
                  {230, 550, 500},
                  Part({200, 120, 60}),
                  {{{{0, 125, 0}, {0, 0.8660254, -0.5}}}, {{{0, -125, 0}, {0, -0.9659258, 0.2588190}}}}}};
    for (const auto& [name, original, minimum, maximum, part, cuts] : cases)
    {
        SCOPED_TRACE(name);
        // The cases are const, so the limits are set on a copy.
        vx5axMachDef machine = original;
        machine.SetTranslationLimits(minimum, maximum);
        PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 200};
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        setup.obstacle.emplace();
        for (const Point& point : part.GetSurface())
            setup.obstacle->Extend(point);
        cadcam::vxToolPath toolpath;
        for (const auto& [point, direction] : cuts)
            for (const double height : {20, 5, 0, 20})
                toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
                    cadcam::vxCNCMove(point + height * direction, direction, 800, height > 5)));
        PostedSteps steps;
        ASSERT_NO_FATAL_FAILURE(PostAround(part, toolpath, machine, setup, steps));
        // Matters most for the first case, whose slides may go to 1e5. The limits of the others
        // keep them within about 850 of zero anyway.
        for (const PostedStep& step : steps)
            ASSERT_LT(GetLength(step.GetPoint()), 1000);
    }
}

} // namespace
