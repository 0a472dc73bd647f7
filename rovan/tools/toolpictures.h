#pragma once

#include <rovan/tools/DescribedSimulation.h>

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxstring.h>

#include <span>

/// Pictures of the workpiece, for external tools. They need no view, and what the user has in his own stays as it is
/// but for the place from which he looks.
namespace externalTools
{

using Direction = cadcam::vxTPoint3d<float>;

struct ToolPicture
{
    Direction eye; ///< where that stands, as seen from the workpiece
    Direction up;
    /// Half of the stock is taken away on each of these sides, so that its inside is seen. One that turns has its axis
    /// there.
    std::span<const Direction> openSides;
};

inline constexpr Direction sidesBeforeEye[] = {{0, -1, 0}, {0, 0, 1}};

inline constexpr ToolPicture IsoView{{1, -1, 1}, {-1, 1, 2}, {}};
inline constexpr ToolPicture TopView{{0, 0, 1}, {0, 1, 0}, {}};
inline constexpr ToolPicture FrontView{{0, -1, 0}, {0, 0, 1}, {}};
inline constexpr ToolPicture SideView{{-1, 0, 0}, {0, 0, 1}, {}};
inline constexpr ToolPicture IsoTurnView{{1, -1, 1}, {-1, 1, 2}, sidesBeforeEye};
inline constexpr ToolPicture CutTurnView{{0, -1, 0}, {0, 0, 1}, std::span(sidesBeforeEye).first(1)};

/// @returns the full path of a JPEG file that only this user can read
/// @throws misc::vxException when it can't be drawn
[[nodiscard]] misc::vxstring TakePicture(const ToolPicture& kind, const DescribedSimulation& simulation);

} // namespace externalTools
