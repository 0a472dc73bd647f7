/*
 * Builds a machine out of plain formulas: the meshes of its parts, the pairs of parts to check,
 * and the poses of its axes at each step. Build does it all, with Revolve and MakeBlock for the
 * shapes and Turn for the rotary axes. A part's mesh stays as it is; its place at a step is
 * step.*part.place. Pairs name parts by their index, so they depend on the order in which Build
 * adds the parts. Nothing is random, so repeated calls give the same scene.
 */
#pragma once

#include <engines/collision/core/Pose.h>

#include <cadcam/mesh/vxTMesh.h>

#include <cmath>
#include <functional>
#include <numbers>
#include <string>
#include <vector>

/// A five-axis mill with a cradle and a turntable, of 25 parts with 20,000 triangles each. A ball mill follows the wall
/// of a pocket while both rotary axes turn. From step to step it goes 0.5 to 1 mm, and the table turns by 0.3 degrees.
namespace scene
{

using Mesh = cadcam::vxTMesh<float>;
using Point = cadcam::vxTPoint3d<float>;
using collision::Pose;
using collision::Vector;

constexpr std::size_t StepCount = 5000;
constexpr double NearDistance = 2;

/// Where the axes stand.
struct Step
{
    Pose head;    ///< moves straight
    Pose cradle;  ///< turns about x
    Pose table;   ///< turns about the axis of the cradled table
    Pose machine; ///< doesn't move
};

struct Part
{
    std::string name;
    Mesh mesh;
    // Tells which of the four poses of a Step carries the part; the mesh is given in the
    // coordinates of that axis.
    Pose Step::* place;
};

struct Scene
{
    std::vector<Part> parts;
    // Indices into parts.
    std::vector<std::pair<std::size_t, std::size_t>> pairs;
    std::vector<Step> steps;
};

/// Turns an outline about z. It comes as a function of 0 to 1, gives radius and height, and starts and ends on the
/// axis.
inline Mesh Revolve(const std::function<std::pair<double, double>(double)>& outline, const Point& offset,
                    unsigned rows = 101, unsigned segments = 100)
{
    // The default 101 rows of 100 points give 10,100 points and 100 * 100 * 2 = 20,000 triangles.
    std::vector<Point> points;
    std::vector<Mesh::Triangle> triangles;
    for (unsigned row = 0; row < rows; ++row)
        for (unsigned i = 0; i < segments; ++i)
        {
            // Reaches 0 and 1 exactly, so the first and last rows lie on the axis. The points of
            // such a row coincide, which closes the ends without a separate cap.
            const auto [radius, height] = outline(1.0 * row / (rows - 1));
            const double angle = 2 * std::numbers::pi * i / segments;
            points.push_back(offset + Point{static_cast<float>(radius * std::cos(angle)),
                                            static_cast<float>(radius * std::sin(angle)),
                                            static_cast<float>(height)});
            if (row == 0)
                continue;
            const std::uint32_t below = (row - 1) * segments;
            // The last segment joins the first again, so there is no seam of doubled points.
            const std::uint32_t next = (i + 1) % segments;
            // This corner order faces outwards if the outline goes from the lower end up along the
            // outside. An outline drawn from top to bottom would turn the mesh inside out.
            triangles.push_back({.points = {below + i, below + next, below + segments + next}, .normal = {}});
            triangles.push_back({.points = {below + i, below + segments + next, below + segments + i}, .normal = {}});
        }
    return {std::move(points), std::move(triangles), measures::vxMeasurable::Units::Metric};
}

/// Follows a line of corners at an even speed.
inline std::function<std::pair<double, double>(double)> Along(std::vector<std::pair<double, double>> corners)
{
    return [corners = std::move(corners)](double place) -> std::pair<double, double>
    {
        // Each leg between two corners gets the same share of 0 to 1, however long it is. With
        // four corners, 0.5 becomes 1.5: halfway along the second leg.
        const double scaled = place * static_cast<double>(corners.size() - 1);
        // At place 1 the index would be that of the last corner, which has no leg after it. With
        // four corners, 3 is cut to 2 and part becomes 1, which gives the last corner itself.
        // There must be at least two corners, or size() - 2 wraps around.
        const std::size_t i = std::min(static_cast<std::size_t>(scaled), corners.size() - 2);
        const double part = scaled - static_cast<double>(i);
        return {corners[i].first + part * (corners[i + 1].first - corners[i].first),
                corners[i].second + part * (corners[i + 1].second - corners[i].second)};
    };
}

inline Mesh MakeCylinder(double radius, double bottom, double top, const Point& offset = {})
{
    return Revolve(Along({{0, bottom}, {radius, bottom}, {radius, top}, {0, top}}), offset);
}

/// A box whose sides are divided into squares.
inline Mesh MakeBlock(const Point& low, const Point& high, unsigned squares = 57)
{
    // With 57 squares along each edge, a side has 58 * 58 points and 57 * 57 * 2 triangles: 20,184
    // points and 38,988 triangles for the six sides.
    std::vector<Point> points;
    std::vector<Mesh::Triangle> triangles;
    // Gives the far end as it was passed instead of computing it, so that sides meeting at an edge
    // have exactly the same coordinates there.
    const auto place = [squares](float from, float to, unsigned i)
    { return i == squares ? to : from + (to - from) * static_cast<float>(i) / static_cast<float>(squares); };
    for (std::size_t axis = 0; axis < 3; ++axis)
        for (const unsigned side : {0U, squares})
        {
            // Sides don't share points: each has its own grid, whose indices count from here.
            const auto first = static_cast<std::uint32_t>(points.size());
            const auto at = [&](unsigned row, unsigned column) { return first + row * (squares + 1) + column; };
            for (unsigned row = 0; row <= squares; ++row)
                for (unsigned column = 0; column <= squares; ++column)
                {
                    std::array<unsigned, 3> steps{};
                    steps[axis] = side;
                    // Rows and columns change places between the low and the high side. That
                    // mirrors the grid, so that one corner order below faces outwards on both.
                    steps[(axis + 1) % 3] = side == 0 ? row : column;
                    steps[(axis + 2) % 3] = side == 0 ? column : row;
                    points.push_back({place(low.x, high.x, steps[0]),
                                      place(low.y, high.y, steps[1]),
                                      place(low.z, high.z, steps[2])});
                    // A square is added at its last corner, when its other three points are
                    // already there.
                    if (row == 0 || column == 0)
                        continue;
                    const std::uint32_t corner = at(row - 1, column - 1);
                    triangles.push_back({.points = {corner, at(row - 1, column), at(row, column)}, .normal = {}});
                    triangles.push_back({.points = {corner, at(row, column), at(row, column - 1)}, .normal = {}});
                }
        }
    return {std::move(points), std::move(triangles), measures::vxMeasurable::Units::Metric};
}

inline Pose Turn(std::size_t axis, double angle)
{
    Pose pose;
    // The two axes after the given one, in cyclic order, so that a positive angle turns a towards
    // b: about z (axis 2), x goes towards y. The entry of the axis itself isn't written, so a
    // default Pose has to be the identity.
    const std::size_t a = (axis + 1) % 3;
    const std::size_t b = (axis + 2) % 3;
    pose.rotation(a, a) = pose.rotation(b, b) = std::cos(angle);
    pose.rotation(b, a) = std::sin(angle);
    pose.rotation(a, b) = -std::sin(angle);
    return pose;
}

inline Scene Build()
{
    constexpr double ToolRadius = 5;
    Scene scene;
    const auto add = [&](std::string name, Mesh mesh, Pose Step::* place)
    { scene.parts.push_back({std::move(name), std::move(mesh), place}); };

    // The head; the centre of the ball at the end of the tool is the origin.
    const auto ball = [](double place) -> std::pair<double, double>
    {
        const double angle = std::numbers::pi * place;
        return {ToolRadius * std::sin(angle), -ToolRadius * std::cos(angle)};
    };
    // The first 0.4 of the outline is the lower half of the ball: p * 1.25 goes up to 0.5, a
    // quarter turn that ends at radius 5 and height 0. There the second part takes over, and it
    // spends the other 0.6 on the side and the top.
    add("tool",
        Revolve([&](double p) { return p < 0.4 ? ball(p * 1.25) : Along({{5, 0}, {5, 40}, {0, 40}})((p - 0.4) / 0.6); },
                {}),
        &Step::head);
    // The parts of the head stand on each other: the tool ends at 40, the shank at 70, the arbor
    // at 130, the holder at 160.
    add("shank", MakeCylinder(6, 40, 70), &Step::head);
    add("arbor", Revolve(Along({{0, 70}, {14, 70}, {22, 130}, {0, 130}}), {}), &Step::head);
    add("holder", MakeCylinder(32, 130, 160), &Step::head);
    add("spindle", MakeCylinder(60, 160, 300), &Step::head);
    add("housing", MakeBlock({-120, -120, 200}, {120, 260, 700}), &Step::head);

    // The table; the origin is where its axis meets that of the cradle.
    add("workpiece", Revolve(Along({{0, 0}, {90, 0}, {90, 80}, {60, 80}, {30, 50}, {0, 50}}), {}), &Step::table);
    // Its top is at 0, where the workpiece and the clamps stand.
    add("turntable", MakeCylinder(160, -40, 0), &Step::table);
    for (int i = 0; i < 4; ++i)
    {
        const double angle = std::numbers::pi / 2 * i;
        const Point at = {static_cast<float>(110 * std::cos(angle)), static_cast<float>(110 * std::sin(angle)), 0};
        add("clamp", MakeBlock(at - Point{15, 15, 0}, at + Point{15, 15, 60}), &Step::table);
    }
    // Ends 2 below the turntable, and the cheeks begin 2 beside it, so these neighbours don't
    // touch.
    add("cradle", MakeBlock({-260, -170, -120}, {260, 170, -42}), &Step::cradle);
    add("left cheek", MakeBlock({-300, -100, -120}, {-262, 100, 80}), &Step::cradle);
    add("right cheek", MakeBlock({262, -100, -120}, {300, 100, 80}), &Step::cradle);

    add("bed", MakeBlock({-600, -500, -700}, {600, 700, -400}), &Step::machine);
    add("left post", MakeBlock({-420, -100, -400}, {-310, 100, 60}), &Step::machine);
    add("right post", MakeBlock({310, -100, -400}, {420, 100, 60}), &Step::machine);
    add("column", MakeBlock({-300, 450, -400}, {300, 700, 900}), &Step::machine);
    add("left door", MakeBlock({-700, -500, -300}, {-690, 700, 900}), &Step::machine);
    add("right door", MakeBlock({690, -500, -300}, {700, 700, 900}), &Step::machine);
    add("front door", MakeBlock({-600, -510, -300}, {600, -500, 900}), &Step::machine);
    add("magazine", MakeCylinder(150, 300, 500, {-500, 300, 0}), &Step::machine);
    add("probe", MakeCylinder(10, -400, 100, {450, -300, 0}), &Step::machine);
    add("roof", MakeBlock({-600, -500, 1100}, {600, 700, 1110}), &Step::machine);

    // Parts 0 to 5 ride on the head, 6 to 14 on the table or the cradle. A part added in between
    // shifts these numbers and those of the pairs below.
    for (std::size_t head = 0; head < 6; ++head)
        for (std::size_t other = 6; other < 15; ++other)
            scene.pairs.emplace_back(head, other); // 54
    // Housing and column, cradle and bed, each cheek and its post, housing and magazine, cradle
    // and probe: with the 54 above, 60 pairs.
    for (const auto& pair : std::initializer_list<std::pair<std::size_t, std::size_t>>{
             {5, 18}, {12, 15}, {13, 16}, {14, 17}, {5, 22}, {12, 23}})
        scene.pairs.push_back(pair);

    // Where the ball would touch the bottom and the cone at once, and then out along the wall.
    const double slope = std::numbers::pi / 4;
    for (std::size_t i = 0; i < StepCount; ++i)
    {
        const auto t = static_cast<double>(i);
        const double height = 14 + 8 * std::sin(t * 0.011); // above the bottom of the pocket
        // Goes from -0.05 to 1.85, so at times the ball cuts slightly into the wall.
        const double gap = 0.9 + 0.95 * std::sin(t * 0.037);
        // At this height the wall is at radius 30 + height, as it rises by 45 degrees from radius
        // 30. To be ToolRadius + gap away at right angles, the centre moves inwards by that over
        // sin(45°). At step 0: 30 + 14 - 5.9 / 0.7071 = 35.66.
        const double radius = 30 + height - (ToolRadius + gap) / std::sin(slope);
        const double around = t * 0.02;
        Step step;
        step.cradle = Turn(0, 0.25 * std::sin(t * 0.007));
        // The order matters: the table turns about its own z first, and the cradle then tilts the
        // result.
        step.table = Combine(step.cradle, Turn(2, t * 0.3 * std::numbers::pi / 180));
        // The point is given in the workpiece's coordinates, with the pocket's bottom at 50, and
        // the table's pose takes it to the machine. The head gets just the position, so the tool
        // stays upright while the part tilts beneath it.
        step.head.position = step.table.Place({radius * std::cos(around), radius * std::sin(around), 50 + height});
        scene.steps.push_back(step);
    }
    return scene;
}

} // namespace scene
