#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <cstdint>
#include <vector>

/// Two toolpaths may show the same way with other points: a host draws arcs in its own steps, or leaves points out of
/// straight lines. These find out which points belong together, and give one toolpath what only the other one knows.
namespace rovan
{

/// For each point of a toolpath, one of another. Points are counted from 0 over all operations.
using PointMatches = std::vector<std::uint32_t>;

/// Follows both ways at the same time, by their lengths. A toolpath may have a piece at its start that the other one
/// lacks.
/// @returns an entry for each point of the first toolpath; nothing when either is empty
[[nodiscard]] PointMatches MatchPoints(const vxToolPathGraphic<float>& from, const vxToolPathGraphic<float>& to);

/// What moves are there for begins and ends at the points that belong together.
/// @param matches from the source to the target
void CopyMoveTypes(const vxToolPathGraphic<float>& source, const PointMatches& matches,
                   vxToolPathGraphic<float>& target);

/// Each point of the target gets the tool of a point of the source.
/// @param matches from the target to the source, whose operations all have tools
void CopyTools(const vxToolPathGraphic<float>& source, const PointMatches& matches, vxToolPathGraphic<float>& target);

} // namespace rovan
