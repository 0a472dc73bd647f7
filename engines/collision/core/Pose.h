#pragma once

#include <cadcam/values/vxTPoint3d.h>

namespace collision
{

using Vector = cadcam::vxTPoint3d<double>;

/// Nothing may lie further out: boxes are tested in float, which can't hold the products of much greater numbers.
constexpr double GreatestCoordinate = 1e12;

/// Where a rigid body stands: its own points are turned first, then moved.
struct Pose
{
    cadcam::vxMatrix<double, 3, 3> rotation; ///< orthogonal, without a mirror
    Vector position;

    bool operator==(const Pose&) const = default;

    [[nodiscard]] Vector Place(Vector point) const noexcept
    {
        point.Transform(rotation, position);
        return point;
    }
    [[nodiscard]] Vector Turn(Vector direction) const noexcept
    {
        direction.Transform(rotation);
        return direction;
    }
    /// The opposite of Turn.
    [[nodiscard]] Vector TurnBack(const Vector& direction) const noexcept
    {
        const cadcam::vxMatrix<double, 3, 3>& r = rotation;
        return {r[0] * direction.x + r[3] * direction.y + r[6] * direction.z,
                r[1] * direction.x + r[4] * direction.y + r[7] * direction.z,
                r[2] * direction.x + r[5] * direction.y + r[8] * direction.z};
    }
    [[nodiscard]] Vector PlaceBack(const Vector& point) const noexcept { return TurnBack(point - position); }
};

struct Ball
{
    Vector centre;
    double radius = 0;
};

/// How far any point of the ball is from its old place, at most.
[[nodiscard]] double GetLongestWay(const Pose& from, const Pose& to, const Ball& ball) noexcept;

/// How far any point of the ball goes when it moves there as an even screw, at most.
[[nodiscard]] double GetLongestArc(const Pose& from, const Pose& to, const Ball& ball) noexcept;

/// Does the inner one first.
[[nodiscard]] Pose Combine(const Pose& outer, const Pose& inner) noexcept;
[[nodiscard]] Pose GetInverse(const Pose& pose) noexcept;

}
