#pragma once

#include <rovan/toolpath/colouring/ColouringJob.h>

/// What moves of a toolpath are like, as numbers.
namespace tpgraphic
{

using Direction = cadcam::vxTPoint3d<float>;

/// In degrees, from 0 to 180. Exact also where directions hardly differ; they may have any length. Without a length
/// there is no turn.
[[nodiscard]] float GetAngle(const Direction& from, const Direction& to);

/// The way from a point of the toolpath to the next one.
[[nodiscard]] Direction GetWay(const ColouredOperation& operation, std::size_t segment);

/// The values of one of the machine's first two rotary axes at all points, for each operation of the job: 0 where the
/// operation doesn't name the axis.
/// @param axis 0 or 1
/// @throws vxRovanToolpathExceptionHandler 123 for a move that lacks the axis although its operation names it
[[nodiscard]] std::vector<std::vector<float>> SampleAxis(const ColouringJob& job, std::size_t axis);

} // namespace tpgraphic
