#pragma once

#include <misc/core/vxstring.h>

#include <cadcam/tools/base/toolparts.h>

#include <set>

/// The words by which collisions name the parts of a tool, and the depths at which they are told anew.
class ROVAN_API vxCollisionCheckHelper
{
public:
    /// The tolerance times each factor: the depths at which a collision gets worse.
    [[nodiscard]] static std::set<double> GetAdditionalDepthThresholds(const double& tolerance,
                                                                       const std::set<double>& factors);

    // What stands behind the name of a tool, and a blank, when one of its parts collides.
    [[nodiscard]] static misc::vxstring GetToolCuttingPartID();
    [[nodiscard]] static misc::vxstring GetToolNonCuttingPartID();
    [[nodiscard]] static misc::vxstring GetToolArborPartID();
    [[nodiscard]] static misc::vxstring GetToolHolderPartID();

    /// The part that such an id names; 0 for another text.
    [[nodiscard]] static cadcam::ToolParts::Mask GetToolPartSelector(const misc::vxstring& partId);
};
