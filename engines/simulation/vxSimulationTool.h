#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/tools/base/vxTool.h>

#include <map>

namespace demsa
{

/// A tool as the simulation engine works with it.
struct vxSimulationTool
{
    enum Usage : std::int32_t
    {
        Rotating = 0, ///< about its own axis
        Standing = 3  ///< cuts a stock that turns
    };
    using PartMeshes = std::map<std::int32_t, misc::vxAutoPointer<cadcam::vxTMesh<float>>>;

    misc::vxAutoPointer<cadcam::vxTool> tool;
    float meshTolerance = 0; ///< how far the checked shape may run from round surfaces
    Usage usage = Rotating;
    std::int32_t number = 0;                                ///< of the stock's verifier
    PartMeshes partMeshes = {};                             ///< that are checked instead of the tool, if there are any
    misc::vxAutoPointer<cadcam::vxTMesh<float>> shown = {}; ///< of the whole tool; may be null

    bool operator==(const vxSimulationTool&) const = default;
};

} // namespace demsa
