/*
 * Adds up how far an object can have moved, and keeps its motions since the last check. A jump
 * adds travel only, a motion adds a leg, too, and Forget drops the legs.
 */
#include <engines/collision/core/Way.h>

#include <algorithm>

namespace collision
{

void Way::Place(const Pose& pose, const Ball& reach)
{
    if (pose == m_pose)
        return;
    m_travel += GetLongestWay(m_pose, pose, reach);
    m_pose = pose;
    m_hasJumped = true;
}

void Way::Move(const Pose& from, const Pose& to, std::size_t stage, const Ball& reach)
{
    Place(from, reach);
    if (from == to)
        return;
    m_legs.push_back({stage, from, to});
    m_travel += GetLongestArc(from, to, reach);
    m_pose = to;
}

void Way::MeasureAgain(const Ball& reach) noexcept
{
    // Goes back from the present pose, so that the jumps between the legs count again, too.
    Pose next = m_pose;
    for (auto leg = m_legs.rbegin(); leg != m_legs.rend(); ++leg)
    {
        m_travel += GetLongestArc(leg->from, leg->to, reach) + GetLongestWay(leg->to, next, reach);
        next = leg->from;
    }
}

void Way::Forget() noexcept
{
    m_legs.clear();
    m_hasJumped = false;
    if (m_travel > MostTravel)
    {
        m_travel = 0;
        ++m_recounts;
    }
    m_checkedTravel = m_travel;
}

Screw Way::GetMotion(std::size_t stage) const noexcept
{
    // Needs the legs in rising order of their stages. With legs in 0 and 2, stage 1 stands where
    // the latter starts.
    const auto leg = std::ranges::lower_bound(m_legs, stage, {}, &Leg::stage);
    if (leg == m_legs.end())
        return Screw(m_pose);
    return leg->stage == stage ? Screw(leg->from, leg->to) : Screw(leg->from);
}

} // namespace collision
