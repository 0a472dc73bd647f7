/*
 * Picks one of two ways round to an angle by summing the turns of the axis and tracking the range
 * that the sum has covered. Following the steps feeds both, so indices have to go upwards. Without
 * limits that count, nothing is tracked and the short way is taken.
 */
#include <post/toolpaths/PoleTurns.h>

#include <misc/numbers/angles.h>

#include <cmath>

namespace post
{
namespace
{

double GetShortWay(double from, double to) noexcept
{
    return to + 360.0 * misc::GetTurnsToNearest(from, to) - from;
}

} // namespace

PoleTurns::PoleTurns(const PostedSteps& steps, const PoseSolver& solver, std::size_t axis)
    : m_steps(steps),
      m_axis(axis),
      m_isLimited(solver.GetParameters().KeepsRotaryLimits() &&
                  solver.GetSetup().angleModes[axis] == PostingSetup::AngleMode::AsComputed)
{
    if (m_isLimited)
        m_travel = GetTravel(solver, axis);
}

double PoleTurns::Choose(std::size_t index, double end)
{
    const double shortWay = GetShortWay(GetAngle(index), end);
    if (!m_isLimited)
        return shortWay;
    Follow(index);
    const auto fits = [this](double turn)
    {
        AngleRange range = m_range;
        range.Add(m_angle + turn);
        return WholeTurns(range, m_travel).HasAny();
    };
    // For a short way of 100 degrees this is -260. It wins only where it fits the travel and the
    // short one doesn't.
    const double longWay = shortWay - std::copysign(360, shortWay);
    return !fits(shortWay) && fits(longWay) ? longWay : shortWay;
}

void PoleTurns::Skip(std::size_t index, double turn)
{
    if (!m_isLimited)
        return;
    Add(turn);
    m_next = index + 1;
}

void PoleTurns::Follow(std::size_t index)
{
    for (; m_next <= index; ++m_next)
        Add(m_next == 0 ? GetAngle(0) : GetShortWay(GetAngle(m_next - 1), GetAngle(m_next)));
}

void PoleTurns::Add(double turn)
{
    m_angle += turn;
    m_range.Add(m_angle);
    if (WholeTurns(m_range, m_travel).HasAny())
        return;
    // No whole turns bring the range into the travel any more, so it starts anew at the current
    // angle.
    m_range = {};
    m_range.Add(m_angle);
}

} // namespace post
