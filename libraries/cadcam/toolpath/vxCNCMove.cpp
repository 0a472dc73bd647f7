/*
 * Copies a plain move; derived kinds override Clone, or they would lose their own values.
 */
#include <cadcam/toolpath/vxCNCMove.h>

namespace cadcam
{

vxCNCMove::~vxCNCMove() = default;

misc::vxAutoPointer<vxCNCMove> vxCNCMove::Clone() const
{
    return misc::MakeAutoPointer<vxCNCMove>(*this);
}

} // namespace cadcam
