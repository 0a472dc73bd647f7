#pragma once

#include <verifierutil/DepthCapture.h>
#include <verifierutil/RefineRegion.h>

namespace VerifierUtil
{

/// Finds out where the viewer could see the cells of the stock, and how much smaller they have to be to cover no more
/// than five pixels.
///
/// First come the places that deserve a level of 2 at least, then those for 4, and so on up to 32. All of them follow
/// once more with level -32, and everything there is in the end.
/// @param precision the size of the cells, in the unit in which the stock is drawn
[[nodiscard]] std::vector<RefineRegion> ComputeRefineRegions(const DepthCapture& capture, float precision);

}
