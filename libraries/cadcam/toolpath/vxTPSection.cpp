/*
 * Creates the default section here, where the derived vxTPContour is fully known.
 */
#include <cadcam/toolpath/vxTPContour.h>

namespace cadcam
{

vxTPSection::~vxTPSection() = default;

misc::vxAutoPointer<vxTPSection> vxTPSection::MakeUsual()
{
    return misc::MakeAutoPointer<vxTPContour>();
}

} // namespace cadcam
