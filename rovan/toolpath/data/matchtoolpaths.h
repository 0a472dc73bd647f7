#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <cstddef>
#include <vector>

/// What two toolpaths of the same way have to do with each other, though each has points of its own. One of them has a
/// point for each move, the other is drawn by a host.
namespace rovan
{

/// For each point of a toolpath the point of another one that lies as far along the way. Both are counted from 0 over
/// all operations.
using PointMatches = std::vector<std::size_t>;

/// Empty when one of them has no points.
[[nodiscard]] PointMatches MatchPoints(const vxToolPathGraphic<float>& toolpath,
                                       const vxToolPathGraphic<float>& other);

/// Tells the toolpath which kinds of moves the other one has there.
/// @param matches of the other one's points with those of the toolpath
void TakeMoveTypes(vxToolPathGraphic<float>& toolpath, const vxToolPathGraphic<float>& other,
                   const PointMatches& matches);

/// Has the tool stand at each point as it does in the other toolpath.
/// @param matches of the toolpath's points with those of the other one
void TakeToolAxes(vxToolPathGraphic<float>& toolpath, const vxToolPathGraphic<float>& other,
                  const PointMatches& matches);

} // namespace rovan
