/*
 * Refuses moves of a saw, and hands the others to Build without any angles to find first.
 */
#include <post/builders/vx3axMoveBuilder.h>

#include <post/vxPostException.h>

namespace post
{

vxPosted3axMove vx3axMoveBuilder::CastToPostedMove(const cadcam::vxCNCMove& source, const MoveNotes& notes) const
{
    if (source.GetKind() == cadcam::vxCNCMove::Kind::SixAxis)
        throw vxPostException(codes::SixAxisToolpath);
    return Build(source, notes);
}

} // namespace post
