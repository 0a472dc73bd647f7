/*
 * Checks that the picker finds the edge nearest to the cursor, first in chosen scenes and then
 * against a brute-force search in random ones. A picker gets the cursor, a distance in pixels and
 * the depths of the pixels around it. Pick then takes polylines and a projection state, and gives
 * an edge or nothing, when none is near enough or a surface hides it.
 */
#include <mmedia/arena/EdgePicker.h>
#include <mmedia/arena/cameramoves.h>

#include <tests/support/Exceptions.h>

#include <cmath>
#include <random>

namespace
{

using Point = mmedia::EdgePicker::Point;
using PolyLine = cadcam::vx3dPolyLine<float>;

/// Looks down on the scene, where a pixel is one unit: (0, 0) lies in the middle of 200 x 200 pixels.
mmedia::ProjectionState LookFromAbove()
{
    const mmedia::vxOpenGLCamera camera({{0, 0, 10}, {}, {0, 1, 0}}, -100, 100, -100, 100, -100, 100);
    return mmedia::GetProjectionState(camera, {0, 0, 200, 200});
}

TEST(EdgePickerTest, FindsTheEdgeThatTheUserPointsAt)
{
    // What is seen at the height z has the depth (110 - z) / 200... of the volume between 90 above and 110 below.
    const auto getDepth = [](double height) { return (110 - height) / 200; };
    // 1 is the depth of the far plane, so nothing hides an edge. The height 110 has depth 0 and
    // -90 has depth 1; an edge at height 0 has 110 / 200 = 0.55.
    const double nothingThere = 1;

    struct Pick
    {
        const char* name;
        std::vector<std::vector<Point>> lines;
        double depth;
        std::vector<Point> edge; ///< empty when there is none
    };
    // The names tell how far the ends are from the cursor at (0, 0); the edge between them passes
    // it 3 pixels away.
    const Point far{50, 3, 0};
    const Point near{-45, 3, 0};
    // With a distance of 10, the edge at y = 11 is out of reach. A surface at height 6 has depth
    // 0.52 and hides the edge at 0.55, while one at the edge's own height does not. The height 200
    // lies outside the volume, which ends at 110.
    const Pick cases[] = {
        {"one that passes by", {{near, far}}, nothingThere, {near, far}},
        {"its nearer end comes first", {{far, {-20, 3, 0}}}, nothingThere, {{-20, 3, 0}, far}},
        {"too far away", {{{-45, 11, 0}, {50, 11, 0}}}, nothingThere, {}},
        {"the distance counts, not the depth", {{{-45, 9, 5}, {50, 9, 5}}, {near, far}}, nothingThere, {near, far}},
        {"of two that are equally near the upper one",
         {{near, far}, {{-45, 3, 5}, {50, 3, 5}}},
         nothingThere,
         {{-45, 3, 5}, {50, 3, 5}}},
        {"the shorter of two that meet there",
         {{{-45, 0, 0}, {0, 0, 0}, {30, 0, 0}}},
         nothingThere,
         {{0, 0, 0}, {30, 0, 0}}},
        {"on a surface", {{near, far}}, getDepth(0), {near, far}},
        {"below a surface", {{near, far}}, getDepth(6), {}},
        {"nothing but a point", {{{0, 0, 0}}}, nothingThere, {}},
        {"out of sight", {{{-45, 3, 200}, {50, 3, 200}}}, nothingThere, {}},
    };
    for (const Pick& pick : cases)
    {
        SCOPED_TRACE(pick.name);
        mmedia::EdgePicker::PolyLines lines;
        for (const std::vector<Point>& points : pick.lines)
            lines.push_back(misc::MakeAutoPointer<PolyLine>(points));
        constexpr std::int32_t Distance = 10;
        // The depths form a square around the cursor, 21 x 21 = 441 values for a distance of 10.
        constexpr std::size_t PixelCount = (2 * Distance + 1) * (2 * Distance + 1);
        const std::vector<float> depths(PixelCount, static_cast<float>(pick.depth));
        mmedia::EdgePicker picker({.x = 100, .y = 100, .distance = Distance, .depths = depths});
        const auto found = picker.Pick(lines, LookFromAbove());
        ASSERT_EQ(found.has_value(), !pick.edge.empty());
        if (!found)
            continue;
        EXPECT_EQ(found->nearer, pick.edge.front());
        EXPECT_EQ(found->farther, pick.edge.back());
    }
}

/// Where the point lies in a picture of 200 x 200 pixels, seen from (0, 0, 10) along -z.
std::array<double, 2> GetPixel(const Point& point, bool isPerspective)
{
    // At z = 5 the eye is 5 units away, so the scale is 2 and x = 1 is seen at 120 instead of 110.
    // This needs z < 10, which coordinates up to 9 keep.
    const double scale = isPerspective ? 10 / (10 - point.z) : 1; // 10 units away, a pixel is a tenth of a unit
    return {100 + 10 * scale * point.x, 100 + 10 * scale * point.y};
}

TEST(EdgePickerTest, FindsWhatIsNearestOnTheScreen)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<float> coordinate(-9, 9);
    for (int round = 0; round < 200; ++round)
    {
        const bool isPerspective = round % 2 == 0;
        mmedia::vxOpenGLCamera camera({{0, 0, 10}, {}, {0, 1, 0}}, -10, 10, -10, 10, -100, 100);
        // An opening angle of 90 degrees shows 20 units at a distance of 10, as much as the
        // parallel view, so both have 10 pixels to a unit there.
        if (isPerspective)
            camera.SetPerspective(2 * std::atan(1.0F), 1, 0.1F, 100);
        std::vector<Point> points(10);
        for (Point& point : points)
            point = {coordinate(random), coordinate(random), coordinate(random)};

        constexpr std::int32_t Distance = 25;
        constexpr std::int32_t Target = 100;
        const auto getDistance = [&](const Point& start, const Point& end)
        {
            // Samples the edge densely; the 0.5 below leads to the middle of the cursor's pixel.
            double nearest = 1e9;
            constexpr int Steps = 5000;
            for (int step = 0; step <= Steps; ++step)
            {
                const auto [x, y] = GetPixel(start + static_cast<float>(step) / Steps * (end - start), isPerspective);
                nearest = std::min(nearest, std::hypot(x - Target - 0.5, y - Target - 0.5));
            }
            return nearest;
        };
        double nearest = 1e9;
        for (std::size_t i = 1; i < points.size(); ++i)
            nearest = std::min(nearest, getDistance(points[i - 1], points[i]));

        const std::vector<float> depths((2 * Distance + 1) * (2 * Distance + 1), 1.0F);
        mmedia::EdgePicker picker({.x = Target, .y = Target, .distance = Distance, .depths = depths});
        const auto found = picker.Pick({misc::MakeAutoPointer<PolyLine>(points)},
                                       mmedia::GetProjectionState(camera, {0, 0, 200, 200}));
        // Within a tenth of a pixel of the limit, sampling and rounding could decide either way.
        if (std::abs(nearest - Distance) > 0.1)
        {
            ASSERT_EQ(found.has_value(), nearest < Distance) << round;
        }
        if (found)
        {
            // Another edge than the nearest is accepted if it is less than a pixel farther away.
            EXPECT_LT(getDistance(found->nearer, found->farther), nearest + 1) << round;
        }
    }
}

} // namespace
