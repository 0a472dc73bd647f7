/*
 * Keeps the side of a move as an angle that depends on the orientation, so both have to change
 * together. The constructors work it out from a direction, and SetOrientation carries it over to
 * the new axis.
 */
#include <cadcam/toolpath/vx6axMove.h>

#include <cadcam/toolpath/sideangles.h>
#include <cadcam/values/vectors.h>

namespace cadcam
{

vx6axMove::vx6axMove(const vx5axMove& move, const Point& sideDirection)
    : vx5axMove(move), m_sideAngle(SideAngle(move.GetOrientation(), sideDirection))
{
}

vx6axMove::vx6axMove(const vxCNCMove& move, const Point& sideDirection)
    : vx6axMove(vx5axMove(move, {.firstPoint = move.GetPosition(), .secondPoint = move.GetOrientation()}),
                sideDirection)
{
}

misc::vxAutoPointer<vxCNCMove> vx6axMove::Clone() const
{
    return misc::MakeAutoPointer<vx6axMove>(*this);
}

void vx6axMove::SetOrientation(const Point& orientation)
{
    const Point toolAxis = GetNormalized(orientation);
    if (m_sideAngle)
    {
        // Needs the old orientation, so the new one is stored last. If anything throws before
        // that, the move is unchanged.
        const Point side = SideVector(GetOrientation(), *m_sideAngle);
        // Keeps the part of the side at a right angle to the new axis: (1, 0, 0) becomes (0.8, 0,
        // -0.6) for the axis (0.6, 0, 0.8).
        m_sideAngle = SideAngle(toolAxis, Cross(toolAxis, GetNormalized(Cross(side, toolAxis))));
    }
    vx5axMove::SetOrientation(toolAxis);
}

} // namespace cadcam
