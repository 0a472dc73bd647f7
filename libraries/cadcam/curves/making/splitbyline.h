#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>

#include <optional>
#include <vector>

/// Lines and arcs, cut where a straight line crosses them.
///
/// The cutting line ends where it ends: what it doesn't reach stays whole and goes to the side on which its middle
/// lies, as if the line went on for ever. On the line counts as left. A crossing within 1e-6 of an end cuts nothing
/// off. Pieces that meet share their end point bit for bit.
namespace intersect
{

/// The pieces have the order and direction in which the curve runs.
template <class Kind>
struct SplitPieces
{
    std::vector<Kind> left;
    std::vector<Kind> right;
};

/// A full circle that is crossed twice gives two arcs, wherever it starts. An arc that is only touched stays whole, on
/// the side of its centre.
[[nodiscard]] SplitPieces<cadcam::vx2dArc<double>> SplitArcByLine(const cadcam::vx2dArc<double>& arc,
                                                                  const cadcam::vx2dLine<double>& cuttingLine);

/// Nothing when both lie on one straight line, even apart from each other.
[[nodiscard]] std::optional<SplitPieces<cadcam::vx2dLine<double>>>
SplitLineByLine(const cadcam::vx2dLine<double>& line, const cadcam::vx2dLine<double>& cuttingLine);

} // namespace intersect
