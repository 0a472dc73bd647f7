#pragma once

#include <cadcam/posted/vxEnrichedPostedMoveN.h>

namespace opCollection
{

/// The types of moves, as `vxRovanComplexMoveDefs::CONTOUR_MOVE`.
struct vxRovanComplexMoveDefs
{
    using Types = vxEnrichedPostedMoveN::Types;
    using enum vxEnrichedPostedMoveN::Types;
};

} // namespace opCollection
