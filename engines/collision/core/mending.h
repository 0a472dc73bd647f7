#pragma once

#include <engines/collision/core/shells.h>

#include <engines/collision/core/holes.h>

#include <cstdint>
#include <span>
#include <vector>

/// Steps that make closed shells of triangles which aren't.
///
/// The rest is always these triangles, shell by shell, each in the order of the mesh and with three corners each. The
/// corners are those of all triangles.
namespace collision
{

/// Covers what is missing, when it is little everywhere and nothing else has to be mended. That is done soon.
/// @returns whether all is closed now; else nothing has changed
[[nodiscard]] bool CoverSmallHoles(Shells& shells, std::span<const std::uint32_t> rest,
                                   const std::vector<Corners>& corners, const Points& points);

/// Corners of these triangles that differ by rounding only become the same.
/// @returns whether there are any
bool JoinNearCorners(std::vector<Corners>& corners, const std::vector<std::uint32_t>& triangles, const Points& points);

/// Of triangles in the same place one stays for each way that they face, or only one when the whole shell was drawn
/// from both sides.
/// @returns whether others have gone
bool LeaveOutRepeated(Shells& shells, std::vector<std::uint32_t>& rest, const std::vector<Corners>& corners,
                      std::size_t pointCount);

/// Where only two triangles meet, they have to face the same way. Most are right.
void TurnNeighbours(Shells& shells, std::span<const std::uint32_t> rest, std::vector<Corners>& corners,
                    std::size_t pointCount);

/// Covers small holes. What has larger ones belongs to no shell from then on.
void CloseOrLeaveOpen(Shells& shells, std::span<const std::uint32_t> rest, const std::vector<Corners>& corners,
                      const Points& points);

}
