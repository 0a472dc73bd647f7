#pragma once

#include <cadcam/curves/vx3dPolyLine.h>

#include <misc/core/vxColor.h>

namespace rovan
{

/// A piece of toolpath in one colour, as text files of toolpaths have it.
struct ROVAN_API coloredPolyLine
{
    cadcam::vx3dPolyLine<float> polyLine;
    misc::vxColor color;
};

} // namespace rovan
