#pragma once

#include <post/machines/vxMachDef.h>
#include <post/vxMachDynamics.h>
#include <post/vxQDLParam.h>

#include <cadcam/values/BoundingBox.h>

#include <array>
#include <cstdint>
#include <optional>

namespace cadcam
{
class vxTool;
}

namespace post
{

/// How moves are posted, besides the machine that they are posted for. Lengths are in the units of the machine; only
/// parameters and dynamics know their own.
struct ROVAN_API PostingSetup
{
    /// The turn in which an angle is given.
    enum class AngleMode : std::uint32_t
    {
        AsComputed,
        From0To360,
        From180To180
    };

    vxQDLParam parameters;
    vxMachDef::Point offset = {}; ///< added to every point of the toolpath
    double toolLength = 0;
    std::array<AngleMode, 3> angleModes = {}; ///< of the rotary axes
    vxMachDynamics dynamics{};                ///< which tell how long the moves of a toolpath take

    /// How far holder and spindle stand out from the axis of the tool: they stay clear of the part, too, while axes
    /// turn with the tool drawn back. GetToolRadius tells it of a tool with its holder. 0 for 50 mm, in which most
    /// spindles fit. Where the machine has no room for that, PostedStep::MayTouchPart says so.
    double toolRadius = 0;

    /// What they stay clear of besides the cuts of the toolpath, such as the stock, vices and clamps. Posting knows
    /// nothing else of these: without it, a tool that is drawn back may hit what stands out above the cuts. In the
    /// frame of the part, between two opposite corners, whichever is the minimum. The empty box is no obstacle.
    std::optional<cadcam::vx3dBoundingBox<double>> obstacle = {};
    /// By which the obstacle is moved in that frame. A toolpath that is turned for the machine takes it along.
    vxMachDef::Matrix obstacleMotion = {};
};

/// How far a tool with all that belongs to it stands out from its axis, in its own units.
[[nodiscard]] ROVAN_API double GetToolRadius(const cadcam::vxTool& tool);

} // namespace post
