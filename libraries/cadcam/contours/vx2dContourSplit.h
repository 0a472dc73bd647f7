#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <cstdint>

namespace intersect
{

/// What becomes of a line that lies on the cutting line.
enum class ImpossibleSplitOption : std::int32_t
{
    ToFirst = 1,
    ToSecond = 2,
    ToBoth = 3, ///< a copy for each
    Skip = 4,
    Throw = 5
};

/// A curve in two parts: what lies left of a line, or on it, and what lies right of it.
///
/// The parts needn't hang together. What they hold are lines and arcs in the order of the curve, also those of inner
/// contours and polylines.
struct vx2dContourSplit
{
    cadcam::vx2dContour<double> first;
    cadcam::vx2dContour<double> second;
};

/// For the rules see splitbyline.h.
/// @throws misc::vxException "Unable to split a point"; "Split geoemtry impossible" when the option says so
[[nodiscard]] vx2dContourSplit SplitByLine(const cadcam::vx2dGeometry<double>& curve,
                                           const cadcam::vx2dLine<double>& cuttingLine, ImpossibleSplitOption option);

} // namespace intersect
