/*
 * Splits each end of the way into a rise along the axis and a spoke across it, then divides the
 * angle between the spokes evenly. Each pose between gets its place from the first spoke, turned
 * and scaled, and its orientation from Turn, at the same fraction of the way.
 */
#include <engines/verifier/circularway.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <numbers>

namespace verifier
{
namespace
{

using Vector = cadcam::vxTPoint3d<double>;

/// From one orientation to the other, the shorter way.
class Turn
{
public:
    Turn(const vxRigidFrame& from, const vxRigidFrame& to) : m_from(from), m_to(to)
    {
        const double cosine =
            double(from.qw) * to.qw + double(from.qx) * to.qx + double(from.qy) * to.qy + double(from.qz) * to.qz;
        // A quaternion and its negative are the same orientation; flipping the sign picks the
        // nearer of the two.
        m_sign = cosine < 0 ? -1 : 1;
        // Rounding can lift the cosine just above 1, where acos gives NaN.
        m_angle = std::acos(std::min(1.0, std::abs(cosine)));
    }

    [[nodiscard]] vxRigidFrame GetPose(const Vector& place, double time) const
    {
        // Near zero the quotients of sines tend to 0/0, while plain linear weights are as good.
        const bool isSmall = m_angle < 1e-4;
        const double first = isSmall ? 1 - time : std::sin((1 - time) * m_angle) / std::sin(m_angle);
        const double second = m_sign * (isSmall ? time : std::sin(time * m_angle) / std::sin(m_angle));
        const auto blend = [&](float vxRigidFrame::* part)
        { return static_cast<float>(first * m_from.*part + second * m_to.*part); };
        return {static_cast<float>(place.x),
                static_cast<float>(place.y),
                static_cast<float>(place.z),
                blend(&vxRigidFrame::qw),
                blend(&vxRigidFrame::qx),
                blend(&vxRigidFrame::qy),
                blend(&vxRigidFrame::qz)};
    }

private:
    vxRigidFrame m_from;
    vxRigidFrame m_to;
    double m_sign;
    double m_angle;
};

} // namespace

std::vector<vxRigidFrame> DivideCircularWay(const vxRigidFrame& from, const vxRigidFrame& to, const Vector& centre,
                                            const Vector& axis, double tolerance)
{
    const Vector along = cadcam::GetNormalized(axis);
    const auto getRise = [&](const vxRigidFrame& pose) { return Dot(Vector{pose.x, pose.y, pose.z} - centre, along); };
    const auto getSpoke = [&](const vxRigidFrame& pose)
    { return Vector{pose.x, pose.y, pose.z} - centre - getRise(pose) * along; };
    const Vector first = getSpoke(from);
    const Vector last = getSpoke(to);

    constexpr double fullTurn = 2 * std::numbers::pi;
    constexpr double rounding = 1e-6;
    double angle = std::atan2(Dot(Cross(first, last), along), Dot(first, last));
    // An angle of -90 degrees becomes 270, but one that is negative only by rounding becomes 0
    // instead of nearly a full turn.
    if (angle < 0)
        angle = angle < -rounding ? angle + fullTurn : 0;

    const double radius = std::max(GetLength(first), GetLength(last));
    // A chord over the angle a strays from the arc by r * (1 - cos(a / 2)). Radius 100 and
    // tolerance 0.1 allow about 0.0894, so a quarter turn takes 18 pieces.
    const double largestStep = radius > tolerance ? 2 * std::acos(1 - tolerance / radius) : fullTurn;
    constexpr double mostPieces = 10'000; // enough for a radius of 200 m
    const int count = static_cast<int>(std::clamp(std::ceil(angle / largestStep), 1.0, mostPieces));

    const Vector across = Cross(along, first);
    // From radius 10 to 12 this is 0.2, so halfway the spoke is 11 long. The lower bound avoids
    // dividing by zero when the way starts on the axis.
    const double growth = GetLength(last) / std::max(GetLength(first), 1e-12) - 1;
    const Turn turn(from, to);
    std::vector<vxRigidFrame> poses = {from};
    // Only poses between the ends are computed; the ends themselves are passed on exactly as
    // given.
    for (int i = 1; i < count; ++i)
    {
        const double time = static_cast<double>(i) / count;
        const Vector spoke = (1 + time * growth) * (std::cos(time * angle) * first + std::sin(time * angle) * across);
        const double rise = getRise(from) + time * (getRise(to) - getRise(from));
        poses.push_back(turn.GetPose(centre + rise * along + spoke, time));
    }
    poses.push_back(to);
    return poses;
}

}
