/*
 * Estimates the depth of cut of one operation in a single call that keeps nothing between calls.
 * FindCutDepth samples up to 200 moves, places the machine at the start and end of each, and lets
 * FindDepth test the tool axis against every triangle of the stock. Depths above the given least
 * are collected, and their lower quartile is returned.
 */
#include <rovan/verification/precision/cutdepths.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace rovan
{
namespace
{

using Vector = cadcam::vxTPoint3d<double>;
using Matrix = mkdKinematicObject::Matrix;

Vector GetAxis(const Matrix& tool)
{
    // The third column is the z axis of the tool in the frame of the stock, pointing from the tip
    // up the tool.
    return {tool(0, 2), tool(1, 2), tool(2, 2)};
}

bool GoesAlong(const Matrix& from, const Matrix& to)
{
    const Vector way(to.GetTranslation() - from.GetTranslation());
    // The part along the axis must be less than half of the way, so ramps count while steep
    // plunges don't. A way of length 0 doesn't count either.
    return std::abs(Dot(way, GetAxis(to))) < GetLength(way) / 2;
}

/// From the tip of a tool up to where its axis last leaves the stock; 0 when it misses that.
double FindDepth(const cadcam::vxTMesh<float>& stock, const Matrix& tool)
{
    const Vector tip(tool.GetTranslation());
    const Vector up = GetAxis(tool);
    double depth = 0;
    const auto& points = stock.GetPoints();
    for (const auto& triangle : stock.GetTriangles())
    {
        const Vector corner(points[triangle.points[0]]);
        const Vector one = Vector(points[triangle.points[1]]) - corner;
        const Vector other = Vector(points[triangle.points[2]]) - corner;
        // Solves tip + height * up = corner + first * one + second * other. With corner (0, 0, 5),
        // edges of 4 along x and y, and the tip at (1, 1, 0) looking up z, volume is -16, first
        // and second are 0.25, and height is 5.
        const Vector across = Cross(up, other);
        const double volume = Dot(one, across);
        const Vector way = tip - corner;
        const double first = Dot(way, across) / volume;
        const Vector turned = Cross(way, one);
        const double second = Dot(up, turned) / volume;
        const double height = Dot(other, turned) / volume;
        // A triangle parallel to the axis has volume 0; the quotients are then infinite or not
        // numbers, and it drops out here. Dividing by the signed volume lets both sides of a
        // triangle count.
        if (first >= 0 && second >= 0 && first + second <= 1 && height > depth)
            depth = height;
    }
    return depth;
}

} // namespace

std::optional<double> FindCutDepth(VerifiedSimulation& simulation, opCollection::vxRovanCoreOperation& operation,
                                   const misc::vxstring& toolName, const misc::vxstring& stockName,
                                   const cadcam::vxTMesh<float>& stock, double least)
{
    // The operation has to be current before axis values are applied and transforms are read.
    simulation.GetWalk().SetCurrentOperation(operation, false);
    vxMachineKinematicsProcessor& machine = simulation.GetKinematicsProcessor();
    const auto axisNames = opCollection::vxRovanOperationAxisCache::GetAxisNames(operation);
    const auto find = [&](const opCollection::vxRovanCoreMove& move)
    {
        machine.ApplyAllAxesValues(axisNames, move.GetAxisValues(), true);
        return machine.GetRelativeObjectTransform(toolName, stockName);
    };

    constexpr std::size_t Most = 200;
    const std::size_t count = operation.moves.size();
    std::vector<double> depths;
    for (std::size_t i = 0; i < std::min(Most, count); ++i)
    {
        // spread evenly, but never in step with what the programme repeats
        const double part = std::fmod(static_cast<double>(i) * std::numbers::phi, 1.0);
        const auto index = static_cast<std::size_t>(part * static_cast<double>(count));
        const opCollection::vxRovanCoreMove& move = operation.moves[index];
        // The move before is needed as the start, so the first one is never measured, and an
        // operation with a single move gives nothing.
        if (index == 0 || move.IsRapid() || move.GetAxisValues().empty() ||
            operation.moves[index - 1].GetAxisValues().empty()) // the machine stands still
            continue;
        const Matrix from = find(operation.moves[index - 1]);
        const Matrix to = find(move);
        // The search through all triangles is spared for moves that don't go along; their 0 isn't
        // above least.
        const double depth = GoesAlong(from, to) ? FindDepth(stock, to) : 0;
        if (depth > least)
            depths.push_back(depth);
    }
    if (depths.empty())
        return {};
    const auto quarter = depths.begin() + static_cast<std::ptrdiff_t>(depths.size() / 4);
    // Puts only this one element in its sorted place, which is enough here.
    std::ranges::nth_element(depths, quarter);
    return *quarter;
}

} // namespace rovan
