#pragma once

#include <post/moves/vxHelixFitInfo.h>

#include <cadcam/toolpath/vxTPHelixFit.h>

namespace post
{

/// Where an arc stands in its toolpath, each counted from 0 within what is around it.
struct ArcPlace
{
    std::size_t pass = 0;
    std::size_t slice = 0;
    std::size_t section = 0;
    std::size_t fit = 0;
};

/// What posted moves say of the arc that they are pieces of, but for their place on it and its centre on the machine.
/// @throws vxPostException TooFewArcPoints for moves that don't say which way it turns, InvalidArc, which names the
/// place, for moves beside it
/// @throws vxcadcamException NullVector for a move at the centre, or without a direction
[[nodiscard]] ROVAN_API vxHelixFitInfo DescribeArc(const cadcam::vxTPHelixFit& arc, const ArcPlace& place);

} // namespace post
