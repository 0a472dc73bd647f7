/*
 * Joins successive moves of a tool into one straight cut while they stay within the verifier's
 * tolerance. Cut extends the held way of the tool or issues it and begins a new one, so the last
 * stretch reaches the verifier only with Flush.
 */
#include <rovan/verification/stock/WireCuts.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace rovan
{
namespace
{

using Vector = cadcam::vxTPoint3d<double>;

Vector GetPlace(const vxRigidFrame& frame)
{
    return {frame.x, frame.y, frame.z};
}

bool IsTurnedAlike(const vxRigidFrame& a, const vxRigidFrame& b)
{
    constexpr double Rounding = 1e-6;
    const auto getDifference = [&](double sign)
    { return std::hypot(a.qw - sign * b.qw, a.qx - sign * b.qx, std::hypot(a.qy - sign * b.qy, a.qz - sign * b.qz)); };
    return std::min(getDifference(1), getDifference(-1)) <= Rounding; // both signs mean the same turn
}

} // namespace

void WireCuts::Cut(const CutConditions& conditions, const vxRigidFrame& from, const vxRigidFrame& to, double reach)
{
    auto held = std::ranges::find(m_held, conditions.tool, [](const HeldCut& cut) { return cut.conditions.tool; });
    if (held == m_held.end())
        held = m_held.insert(held, {conditions, {from}});
    else if (!AreFramesEqual(held->way.back(), from) || !IsJoinable(*held, conditions, to, reach))
    {
        // The old way must go out before the conditions are overwritten below, as it was made
        // under the former ones.
        Issue(*held);
        held->way = {from};
    }
    held->conditions = conditions;
    held->way.push_back(to);
}

bool WireCuts::IsJoinable(const HeldCut& held, const CutConditions& conditions, const vxRigidFrame& to,
                          double reach) const
{
    const vxRigidFrame& from = held.way.front();
    const Vector start = GetPlace(from);
    const Vector end = GetPlace(to);
    const double tolerance = m_verifier.GetTolerance();
    // Every place passed is measured against the new line, so small bends can't add up. With a
    // tolerance of 0.1, (0, 0), (1, 0.05), (2, 0) become one cut; with (1, 0.2) in the middle they
    // stay two.
    return held.conditions.isRapid == conditions.isRapid && GetLength(end - start) < reach &&
           std::ranges::all_of(
               held.way,
               [&](const vxRigidFrame& passed)
               {
                   return IsTurnedAlike(passed, to) &&
                          cadcam::vxMinSquaredDistance::Calculate(GetPlace(passed), start, end).squaredDistance <=
                              tolerance * tolerance;
               });
}

void WireCuts::Issue(const HeldCut& held)
{
    held.conditions.Tell(m_verifier);
    m_verifier.Cut(held.way.front(), held.way.back());
}

void WireCuts::IssueAll()
{
    // The list is emptied before the first cut is issued.
    for (const HeldCut& held : std::exchange(m_held, {}))
        Issue(held);
}

} // namespace rovan
