#pragma once

#include <engines/collision/vxRigidFrame.h>

#include <optional>
#include <vector>

namespace rovan
{

/// On which a tool's tip goes counter-clockwise about the axis, and evenly along it.
struct Arc
{
    cadcam::vxTPoint3d<float> centre; ///< anywhere on the axis
    cadcam::vxTPoint3d<float> axis;
};

/// What it means when a tool ends where it began.
struct ClosedArc
{
    enum class Way
    {
        None,    ///< it hasn't moved
        Round,   ///< once round, leaning the same way all the time
        Swinging ///< once round, with the tool turning along
    };

    Way way = Way::None;
    double tolerance = 1e-5; ///< how far the ends may be apart that count as one, as a part of the radius
};

/// The way of the tip, in even steps of the angle.
struct RoundWay
{
    using Vector = cadcam::vxTPoint3d<double>;

    /// @param part of the way, from 0 to 1
    [[nodiscard]] Vector GetPlace(double part) const;

    Vector start;
    Vector axis;             ///< of length 1
    Vector first;            ///< from the axis to the start, across
    double radiusGrowth = 0; ///< as a part of the first one
    double rise = 0;
    double angle = 0;
};

/// @returns nothing when the arc doesn't lead from one of these places to the other
[[nodiscard]] std::optional<RoundWay> FollowArc(const Arc& arc, const RoundWay::Vector& from,
                                                const RoundWay::Vector& to, ClosedArc closed);

/// Divides an arc so that the tool turns less than half about between one place and the next: then there is only one
/// way to turn evenly.
/// @returns the places after the first one; nothing when the arc doesn't lead from one of these places to the other
[[nodiscard]] std::optional<std::vector<vxRigidFrame>> DivideArc(const Arc& arc, const vxRigidFrame& from,
                                                                 const vxRigidFrame& to, ClosedArc closed);

} // namespace rovan
