/*
 * Keeps a saw's cutting direction with a move and counts it in when two moves are compared.
 */
#include <post/moves/vxPosted6axMove.h>

#include <post/moves/nearness.h>
#include <post/vxPostException.h>

namespace post
{

const vxPosted6axMove::Point& vxPosted6axMove::GetSawOrientation() const
{
    if (m_sawOrientation.IsNull())
        throw vxPostException(codes::InvalidSawOrientation);
    return *m_sawOrientation;
}

void vxPosted6axMove::SetSawOrientation(const Point& direction)
{
    m_sawOrientation = misc::MakeAutoPointer<Point>(direction);
}

bool vxPosted6axMove::IsEqualTo(const vxPostedMove& other) const
{
    // The base comparison also covers the number of angles, so a move that passes has three, as
    // the cast below needs.
    if (!vxPostedMove::IsEqualTo(other))
        return false;
    const auto& saw = static_cast<const vxPosted6axMove&>(other); // no other kind has three angles
    return HasSawOrientation() == saw.HasSawOrientation() &&
           (!HasSawOrientation() || IsNear(*m_sawOrientation, *saw.m_sawOrientation));
}

} // namespace post
