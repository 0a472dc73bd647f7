#pragma once

#include <engines/collision/core/Pose.h>

namespace collision
{

/// An even motion that takes the time from 0 to 1: a point x of the body moves with the speed angular × x + linear,
/// and neither vector changes on the way.
class Screw
{
public:
    /// Stands still.
    explicit Screw(const Pose& pose) noexcept : m_start(pose), m_end(pose) {}

    /// The shorter way round: turns of more than 180 degrees can't be told from two places.
    Screw(const Pose& from, const Pose& to) noexcept;

    /// The motion of the same body when it sits elsewhere in its own frame: everything in it is moved by this.
    [[nodiscard]] Screw GetMoved(const Vector& within) const noexcept;

    [[nodiscard]] Pose GetPose(double time) const noexcept;
    [[nodiscard]] const Pose& GetStart() const noexcept { return m_start; }
    [[nodiscard]] const Pose& GetEnd() const noexcept { return m_end; }
    /// The highest speed of any point of a ball that moves with the body. It is the same at all times.
    [[nodiscard]] double GetGreatestSpeed(const Ball& ball) const noexcept;

    [[nodiscard]] const Vector& GetAngularSpeed() const noexcept { return m_angular; }
    [[nodiscard]] const Vector& GetLinearSpeed() const noexcept { return m_linear; }

private:
    Pose m_start;
    Pose m_end;
    Vector m_angular;
    Vector m_linear;
};

}
