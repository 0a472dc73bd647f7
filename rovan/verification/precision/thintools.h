#pragma once

#include <rovan/operations/store/vxRovanOperationListImpl.h>

namespace rovan
{

/// How thin the tools of a programme are, in one of their directions; 0 where there are none.
struct ThinnestTools
{
    float wire = 0;
    float other = 0; ///< that removes material, but for inserts: those cut all around
};

[[nodiscard]] ThinnestTools FindThinnestTools(const opCollection::vxRovanOperationListImpl& programme,
                                              measures::vxMeasurable::Units units);

/// Between the cells of a stock, a tool thinner than them gets lost, and no piece comes loose from the slot of a wire.
/// @returns a size that is no larger, and fits the tools as far as that doesn't take a multiple of the memory
[[nodiscard]] float FitCellToTools(float cell, const ThinnestTools& tools);

} // namespace rovan
