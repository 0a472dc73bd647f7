/*
 * Copies a three-axis move as its own type, even when called through vxCNCMove.
 */
#include <cadcam/toolpath/vx3axMove.h>

namespace cadcam
{

misc::vxAutoPointer<vxCNCMove> vx3axMove::Clone() const
{
    return misc::MakeAutoPointer<vx3axMove>(*this);
}

} // namespace cadcam
