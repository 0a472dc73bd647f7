#pragma once

#include <rovan/verification/VerifiedSimulation.h>

namespace rovan
{

/// How thin the cuts of a programme are, in one of their directions; 0 where there are none.
struct ThinnestTools
{
    float wire = 0;
    float other = 0; ///< of tools that remove material, but for inserts: those cut all around
};

/// Where a tool is pointed, the depth of its cuts counts, which only a walk through its operations tells.
/// @param stock uncut, and kept in cells of this size unless tools want smaller ones
[[nodiscard]] ThinnestTools FindThinnestTools(VerifiedSimulation& simulation, const misc::vxstring& stockName,
                                              const cadcam::vxTMesh<float>& stock, float cell);

/// Between the cells of a stock, a tool thinner than them gets lost, and no piece comes loose from the slot of a wire.
/// @returns a size that is no larger, and fits the tools as far as that doesn't take a multiple of the memory
[[nodiscard]] float FitCellToTools(float cell, const ThinnestTools& tools);

} // namespace rovan
