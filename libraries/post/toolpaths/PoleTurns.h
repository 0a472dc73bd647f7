#pragma once

#include <post/toolpaths/AngleRange.h>

namespace post
{

/// Which way round an axis turns in a pole, where both lead to the same. Goes along the steps, to know how far the axis
/// has been wound up before.
class ROVAN_API PoleTurns
{
public:
    /// @param steps have to live as long as this, and none may be added or removed meanwhile
    PoleTurns(const PostedSteps& steps, const PoseSolver& solver, std::size_t axis);

    /// The short way, or the long one if only that stays within the limits that count. In degrees.
    /// @param index of the step from which the axis turns, no less than before
    [[nodiscard]] double Choose(std::size_t index, double end);

    /// Has steps count as one turn, up to the one with this index.
    void Skip(std::size_t index, double turn);

private:
    void Follow(std::size_t index);
    void Add(double turn);
    [[nodiscard]] double GetAngle(std::size_t index) const { return m_steps[index].GetAngles()[m_axis]; }

    const PostedSteps& m_steps;
    std::size_t m_axis;
    bool m_isLimited;
    AngleRange m_travel;
    AngleRange m_range; ///< since it was last too large for the travel
    double m_angle = 0;
    std::size_t m_next = 0;
};

} // namespace post
