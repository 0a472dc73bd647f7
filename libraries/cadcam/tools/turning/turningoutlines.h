#pragma once

#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// A turning tool as drawings show it, tip up and shank down. At the origin is the centre of the arc with which a
/// pointed or a groove insert cuts, and that of the whole insert for discs and polygons. Own outlines stay where they
/// are.
struct TurningOutlines
{
    vx2dContour<double> insert;
    vx2dContour<double> holder;
};

/// @throws misc::vxException "...: Solid can't be empty!" for a holder with an outline of its own that has none yet, or
/// the number for the kind of solid that the holder is instead of one for this insert
[[nodiscard]] TurningOutlines GetTurningOutlines(const vxTypedExtrudedTool& tool);

} // namespace cadcam
