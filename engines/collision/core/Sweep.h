#pragma once

#include <engines/collision/core/Screw.h>
#include <engines/collision/core/TriangleBatch.h>

#include <optional>
#include <vector>

namespace collision
{

/// Two moving bodies: whether their surfaces touch at any moment.
///
/// Looks at the middle of the time. The bodies can near each other by their speed times half the time at most, so all
/// that is further apart there never touches. What touches is found; what is left is looked at in each half of the time
/// by itself, and so on until the way left to go is too short to matter. Sweep.cpp tells how the speed is bounded.
class Sweep
{
public:
    /// Bodies that come this close together are said to touch.
    static constexpr double Resolution = 0.0001;

    /// @param margin bodies that pass at this distance touch, too
    Sweep(const Tree& first, const Screw& firstMotion, const Tree& second, const Screw& secondMotion,
          double margin) noexcept;

    /// A moment between these two at which the surfaces touch, if there is one.
    [[nodiscard]] std::optional<double> FindTouch(double start, double end) const;

    /// By how much the distance of the bodies can change in the whole time.
    [[nodiscard]] double GetGreatestApproach() const noexcept;

    /// By how much the second body can near a plane that goes with the first one, in the whole time.
    /// @param normal of length 1, in the frame of the first body
    [[nodiscard]] double GetGreatestApproachTo(const Vector& normal) const noexcept;

private:
    class Moment;
    using Pairs = std::vector<TriangleIds>;

    [[nodiscard]] std::optional<double> FindTouchOf(const Pairs& pairs, double start, double end) const;

    const Tree& m_first;
    const Tree& m_second;
    const Screw& m_firstMotion;
    const Screw& m_secondMotion;
    Vector m_angular; ///< of the second body's speed as seen from the first
    Vector m_linear;
    double m_firstFastest; ///< the speed of its fastest point
    double m_secondFastest;
    double m_margin;
};

}
