#pragma once

#include <cadcam/tools/base/vxTool.h>

struct VerifierTool
{
    misc::vxAutoPointer<cadcam::vxTool> tool;
    std::uint32_t number = 0; ///< given back with deviations
};
