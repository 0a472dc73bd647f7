/*
 * Copies a five-axis move together with its extension, even through the base class.
 */
#include <cadcam/toolpath/vx5axMove.h>

namespace cadcam
{

misc::vxAutoPointer<vxCNCMove> vx5axMove::Clone() const
{
    return misc::MakeAutoPointer<vx5axMove>(*this);
}

} // namespace cadcam
