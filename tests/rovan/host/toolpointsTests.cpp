/*
 * Recomputes where the tool stands relative to the workpiece and compares that with what the host
 * reports, for 300 random moves on each sample machine. The machine definition is read into a map
 * from part to carrier. For each move the motions of the carriers are chained from the part
 * outwards, using the current axis values. The place of the tool is then expressed in the
 * coordinates of the workpiece.
 */
#include "Host.h"

#include <rovan/machine/editing/vxRovanMDef.h>

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <map>
#include <random>

namespace
{

using tests::Host;
using Node = vxRovanMDefNode;

/// Rows of a matrix that moves points: x' = m[0] x + m[1] y + m[2] z + m[3], and so on.
using Motion = std::array<double, 12>;
constexpr Motion Still = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0};

// The result applies b first and a after it. The fourth row, 0 0 0 1, is left out, so the shift of
// a is added by hand in the last column. A quarter turn about z as a and a shift of 10 along x as
// b take the origin to (0, 10, 0).
Motion Chain(const Motion& a, const Motion& b)
{
    Motion product{};
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 4; ++column)
        {
            double& sum = product[row * 4 + column];
            for (std::size_t index = 0; index < 3; ++index)
                sum += a[row * 4 + index] * b[index * 4 + column];
            sum += column == 3 ? a[row * 4 + 3] : 0;
        }
    return product;
}

/// How a part moves what it carries, from what hosts read of it.
Motion GetMotion(const Node& node, double value)
{
    if (node.Type == Node::CoordinateTransform || node.Type == Node::MountAdapter)
    {
        Motion motion{};
        for (std::size_t index = 0; index < motion.size(); ++index)
            motion[index] = node.Transform[index];
        return motion;
    }
    // The direction may have any length, so it is brought to 1; otherwise shifts would be scaled
    // and the matrix below would not be a pure turn.
    const double length = std::hypot(node.AxisDirection.x, node.AxisDirection.y, node.AxisDirection.z);
    const double x = node.AxisDirection.x / length;
    const double y = node.AxisDirection.y / length;
    const double z = node.AxisDirection.z / length;
    if (node.Type == Node::TranslationalAxis)
        return {1, 0, 0, x * value, 0, 1, 0, y * value, 0, 0, 1, z * value};
    if (node.Type != Node::RotationalAxis)
        return Still;
    const double angle = value * std::acos(-1.0) / 180;
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    const double d = 1 - c;
    const Motion turn = {c + x * x * d,
                         x * y * d - z * s,
                         x * z * d + y * s,
                         0,
                         y * x * d + z * s,
                         c + y * y * d,
                         y * z * d - x * s,
                         0,
                         z * x * d - y * s,
                         z * y * d + x * s,
                         c + z * z * d,
                         0};
    const auto& [cx, cy, cz] = node.RotationCenter;
    // Turns about the centre, not the origin: shift the centre to the origin, turn, shift back.
    // With the centre at (10, 0, 0), a quarter turn about z takes the origin to (10, -10, 0).
    const Motion there = {1, 0, 0, cx, 0, 1, 0, cy, 0, 0, 1, cz};
    const Motion back = {1, 0, 0, -cx, 0, 1, 0, -cy, 0, 0, 1, -cz};
    return Chain(there, Chain(turn, back));
}

struct ToolPoints : testing::TestWithParam<tests::SampleJob>
{
};
INSTANTIATE_TEST_SUITE_P(Samples, ToolPoints, testing::ValuesIn(tests::sampleJobs),
                         [](const auto& test) { return std::string(test.param.machine); });

/// Works out the place of the tool by hand, through all that carries it and the workpiece.
TEST_P(ToolPoints, AreWhereTheAxesTakeThem)
{
    constexpr int MoveCount = 300;
    std::mt19937 random(1);
    std::uniform_real_distribution<float> pick(-170, 170);
    tests::SampleJob job = GetParam();
    const bool isWire = job.machine == std::string_view("wireedm");
    job.operations = {{}};
    for (int count = 0; count < MoveCount; ++count)
    {
        std::vector<float>& values = job.operations.front().emplace_back();
        // On the wire machine the axes from the third on stay at 0.
        for (std::size_t axis = 0; axis < job.axes.size(); ++axis)
            values.push_back(isWire && axis >= 2 ? 0 : pick(random));
    }
    Host host(job.machine);
    host.Load(job);

    std::map<misc::vxstring, std::pair<Node, misc::vxstring>> nodes; // with the names of their carriers
    // Goes down the tree from an unnamed root, leaving out two kinds of nodes with what lies below
    // them. The nodes are copied into the map because the originals are freed here.
    const std::function<void(const Node&)> read = [&](const Node& parent)
    {
        std::vector<Node*> children;
        host.facade.GetMDef()->GetChildren(parent, children);
        for (Node* const child : children)
        {
            if (child->Type != Node::CollisionCheck && child->Type != Node::SubDefinitions)
            {
                nodes[child->Name] = {*child, parent.Name};
                read(*child);
            }
            Node::Free(child);
        }
    };
    read({});
    // Starts with the carrier of the object, not with the object itself, and ends at the empty
    // name of the root. Each carrier goes in front, as it moves what has been chained so far.
    const auto getPlace = [&](const misc::vxstring& object)
    {
        Motion place = Still;
        for (misc::vxstring name = nodes.at(object).second; !name.empty(); name = nodes.at(name).second)
        {
            const Node& node = nodes.at(name).first;
            const bool isAxis = node.Type == Node::TranslationalAxis || node.Type == Node::RotationalAxis;
            place = Chain(GetMotion(node, isAxis ? host.facade.GetAxisValue(name) : 0), place);
        }
        return place;
    };

    for (int count = 0; count < MoveCount; ++count)
    {
        const Motion tool = getPlace(u"tool");
        const Motion workpiece = getPlace(u"workpiece");
        const auto tip = host.facade.GetToolTipInWorkpieceCoordinates();
        const auto center = host.facade.GetToolCenterInWorkpieceCoordinates();
        const float found[] = {tip.x, tip.y, tip.z};
        const float foundCenter[] = {center.x, center.y, center.z};
        const double radius = isWire ? 0 : cadcam::vxEndMill().GetDiameter() / 2;
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            double expected = 0;
            double expectedCenter = 0;
            for (std::size_t row = 0; row < 3; ++row)
            {
                // Reads the turn of the workpiece by columns, which is its inverse. With an
                // unturned workpiece at (10, 0, 50) and the tool at (30, 0, 80), the tip is
                // expected at (20, 0, 30).
                const double turn = workpiece[row * 4 + axis];
                expected += turn * (tool[row * 4 + 3] - workpiece[row * 4 + 3]);
                // The centre lies one radius from the tip along the z axis of the tool, the third
                // column of its matrix.
                expectedCenter += turn * (tool[row * 4 + 3] + radius * tool[row * 4 + 2] - workpiece[row * 4 + 3]);
            }
            ASSERT_NEAR(found[axis], expected, 2e-3) << "axis " << axis << " at move " << count + 1;
            ASSERT_NEAR(foundCenter[axis], expectedCenter, 2e-3) << "axis " << axis << " at move " << count + 1;
        }
        if (count + 1 < MoveCount)
            host.facade.GoToNextMove();
    }
}

} // namespace
