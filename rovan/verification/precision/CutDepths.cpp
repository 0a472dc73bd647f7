/*
 * Estimates how deep a tool works below the surface of a stock from a sample of the moves of an
 * operation. Find places the machine at the start and end of each sampled move, FindDepth follows
 * the tool axis from the tip through the mesh, and the lower quartile of the depths is the result.
 * The mesh sorted for one direction stays in m_rays from call to call, so one object should serve
 * many operations.
 */
#include <rovan/verification/precision/CutDepths.h>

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

Vector GetAxis(const mkdKinematicObject::Matrix& tool)
{
    return {tool(0, 2), tool(1, 2), tool(2, 2)};
}

bool GoesAlong(const mkdKinematicObject::Matrix& from, const mkdKinematicObject::Matrix& to)
{
    // True when the way is more than 60 degrees off the axis. Along (3, 0, 1) with the axis in z,
    // 1 is less than 1.58. Without any movement 0 < 0 fails, so a standstill doesn't count.
    const Vector way(to.GetTranslation() - from.GetTranslation());
    return std::abs(Dot(way, GetAxis(to))) < GetLength(way) / 2;
}

} // namespace

/// Mostly a programme keeps its direction, and then large stocks are sorted once.
std::vector<cadcam::RayMeshHit> CutDepths::FindSurfaces(const Point& tip, const Point& up)
{
    // Sorting pays only from the second request in a row. Directions A, A, A, B mean a plain
    // search, sorting, reuse, and a plain search again. The old rays must go with the old
    // direction.
    if (up != m_direction)
    {
        m_direction = up;
        m_rays.reset();
        return cadcam::CalculateRayMeshIntersections(tip, up, m_stock);
    }
    if (!m_rays)
        m_rays.emplace(m_stock, up);
    return m_rays->CalculateIntersections(tip);
}

/// From the tip of a tool up to where its axis last leaves the stock; 0 when it misses that.
double CutDepths::FindDepth(const Matrix& tool)
{
    const Vector tip(tool.GetTranslation());
    const Vector up = GetAxis(tool);
    double depth = 0;
    // Hits behind the tip are negative and change nothing. Hits at 2, 5 and 9 give 9, gaps
    // included.
    for (const auto& [point, normal] : FindSurfaces(Point(tip), Point(up)))
        depth = std::max(depth, Dot(Vector(point) - tip, up));
    return depth;
}

std::optional<double> CutDepths::Find(opCollection::vxRovanCoreOperation& operation, const misc::vxstring& toolName,
                                      double least)
{
    m_simulation.GetWalk().SetCurrentOperation(operation, false);
    vxMachineKinematicsProcessor& machine = m_simulation.GetKinematicsProcessor();
    const auto axisNames = opCollection::vxRovanOperationAxisCache::GetAxisNames(operation);
    const auto find = [&](const opCollection::vxRovanCoreMove& move)
    {
        machine.ApplyAllAxesValues(axisNames, move.GetAxisValues(), true);
        return machine.GetRelativeObjectTransform(toolName, m_stockName);
    };

    constexpr std::size_t Most = 50;
    const std::size_t count = operation.moves.size();
    std::vector<double> depths;
    for (std::size_t i = 0; i < std::min(Most, count); ++i)
    {
        // spread evenly, but never in step with what the programme repeats
        const double part = std::fmod(static_cast<double>(i) * std::numbers::phi, 1.0);
        // With 100 moves this gives 0, 61, 23, 85 and so on.
        const auto index = static_cast<std::size_t>(part * static_cast<double>(count));
        const opCollection::vxRovanCoreMove& move = operation.moves[index];
        if (index == 0 || move.IsRapid() || move.GetAxisValues().empty() ||
            operation.moves[index - 1].GetAxisValues().empty()) // the machine stands still
            continue;
        // Both places come from the same machine, so each transform is kept as a value before the
        // next move is applied.
        const Matrix from = find(operation.moves[index - 1]);
        const Matrix to = find(move);
        const double depth = GoesAlong(from, to) ? FindDepth(to) : 0;
        if (depth > least)
            depths.push_back(depth);
    }
    if (depths.empty())
        return {};
    // Of 8 depths this is the third smallest, of 3 the smallest.
    const auto quarter = depths.begin() + static_cast<std::ptrdiff_t>(depths.size() / 4);
    std::ranges::nth_element(depths, quarter);
    return *quarter;
}

} // namespace rovan
