#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/offset/OffsetTolerances.h>

#include <optional>
#include <vector>

namespace cadcam
{

/// The short way for plain outlines, which most are: their lines meet only at corners, and so do the moved lines and
/// the arcs between them. Then nothing has to be cut or trimmed.
///
/// That holds because the new boundary consists of parts of these curves. It is closed, and a loop that doesn't meet
/// itself has no closed part but the whole.
/// @param contours closed ones
/// @return the moved boundary, or nothing where only a closer look can tell: also for arcs, and for whatever comes as
/// close to each other as the tolerances
[[nodiscard]] std::optional<std::vector<vx2dContour<double>>>
OffsetPlainOutlines(const std::vector<vx2dContour<double>>& contours, double distance,
                    const OffsetTolerances& tolerances);

} // namespace cadcam
