#pragma once

#include <rovan/verification/VerifiedSimulation.h>

namespace rovan
{

/// How thin tools are in one of their directions; 0 where there are none.
struct ThinnestTools
{
    float wire = 0;
    float other = 0; ///< that remove material, but for inserts: those cut all around
};

[[nodiscard]] ThinnestTools FindThinnestTools(const VerifiedSimulation& simulation,
                                              measures::vxMeasurable::Units units);

/// Between the cells of a stock, a tool thinner than them gets lost, and no piece comes loose from the slot of a wire.
/// Where a tool is pointed, the depth of its cuts counts, which only a walk through its operations tells.
/// @param stock uncut
/// @returns a size that is no larger, and fits the tools as far as that doesn't take a multiple of the memory
[[nodiscard]] float FitCellToTools(float cell, VerifiedSimulation& simulation, const misc::vxstring& stockName,
                                   const cadcam::vxTMesh<float>& stock);

} // namespace rovan
