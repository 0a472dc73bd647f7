/*
 * Tells whether two moves are nearly the same, with the kinds compared first, because GetSide may
 * only be given six-axis moves.
 */
#include <cadcam/toolpath/comparing.h>

#include <cadcam/toolpath/sideangles.h>
#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/values/vectors.h>

namespace cadcam
{
namespace
{

vxCNCMove::Point GetSide(const vxCNCMove& move)
{
    const auto& angle = static_cast<const vx6axMove&>(move).GetSideAngle();
    // The null vector stands for a missing side and makes the comparison of directions throw.
    return angle ? SideVector(move.GetOrientation(), *angle) : vxCNCMove::Point();
}

} // namespace

bool CompareMoves(const vxCNCMove& first, const vxCNCMove& second, double distance, double cosine)
{
    if (first.GetKind() != second.GetKind())
        return false;
    const bool hasSide = first.GetKind() == vxCNCMove::Kind::SixAxis;
    if (hasSide && !IsSameDirection(GetSide(first), GetSide(second), cosine))
        return false;
    // Squares spare the root. A gap of exactly the distance is already too much, so a distance of
    // 0 matches nothing.
    return GetSquaredLength(first.GetPosition() - second.GetPosition()) < distance * distance &&
           IsSameDirection(first.GetOrientation(), second.GetOrientation(), cosine);
}

} // namespace cadcam
