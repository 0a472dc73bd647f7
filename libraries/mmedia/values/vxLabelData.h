#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxstring.h>

#include <vector>

namespace mmedia
{

/// A text that is pinned to one point of the scene, or that spans two.
struct ROVAN_API vxLabelData
{
    std::vector<cadcam::vxTPoint3d<float>> points; ///< those after the second aren't used
    misc::vxstring text;                           ///< its lines are separated by ";"
    misc::vxstring secondText;                     ///< kept for whoever sets it
};

} // namespace mmedia
