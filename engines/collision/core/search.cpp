/*
 * Ranks two bodies by what they are and where they stand, not by which was named first: radius
 * decides, then fingerprint, then pose. Each comparison is strict, so a full tie asks for no swap
 * in either order.
 */
#include <engines/collision/core/search.h>

#include <array>

namespace collision
{

bool MustSwap(const Tree& first, const Pose& firstPose, const Tree& second, const Pose& secondPose) noexcept
{
    if (first.GetRadius() != second.GetRadius())
        return first.GetRadius() < second.GetRadius(); // motions are bounded better by the smaller one, as the second
    // Only for equal radii; radii 2 and 5 have already returned true, which puts the 5 first.
    if (first.GetFingerprint() != second.GetFingerprint())
        return first.GetFingerprint() > second.GetFingerprint();
    const auto getNumbers = [](const Pose& pose)
    {
        const auto& r = pose.rotation;
        const Vector& p = pose.position;
        return std::array{p.x, p.y, p.z, r[0], r[1], r[2], r[3], r[4], r[5], r[6], r[7], r[8]};
    };
    return getNumbers(firstPose) > getNumbers(secondPose);
}

} // namespace collision
