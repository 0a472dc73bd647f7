#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <array>

namespace collision
{

using Triangle = std::array<cadcam::vxTPoint3d<float>, 3>;

}
