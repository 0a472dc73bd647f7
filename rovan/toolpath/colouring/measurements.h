#pragma once

#include <rovan/toolpath/colouring/ColouringJob.h>

#include <limits>
#include <optional>

/// What moves of a toolpath are like, as numbers.
namespace tpgraphic
{

/// A value for each segment of an operation, or Nothing where the segment says nothing, as stops do.
using Measurements = std::vector<float>;

constexpr float Nothing = std::numeric_limits<float>::quiet_NaN();

using Direction = cadcam::vxTPoint3d<float>;

/// In degrees, from 0 to 180. Exact also where directions hardly differ; they may have any length.
[[nodiscard]] float GetAngle(const Direction& from, const Direction& to);

/// Where the tool goes from a point; nothing for a stop.
[[nodiscard]] std::optional<Direction> GetWay(const ColouredOperation& operation, std::size_t segment);
/// 0 for a stop.
[[nodiscard]] float GetLengthOfWay(const ColouredOperation& operation, std::size_t segment);

/// How sharply the way turns from segment to segment, in degrees. Looks past stops; the first segment has 0.
[[nodiscard]] Measurements MeasureTurns(const ColouredOperation& operation);

/// The values of one of the machine's first two rotary axes at all points, for each operation of the job. An axis that
/// an operation doesn't name stays where it was before.
/// @param axis 0 or 1
/// @throws vxRovanToolpathExceptionHandler 123 for a move that lacks the axis although its operation names it
[[nodiscard]] std::vector<std::vector<float>> SampleAxis(const ColouringJob& job, std::size_t axis);

} // namespace tpgraphic
