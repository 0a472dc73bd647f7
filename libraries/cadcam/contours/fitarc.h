#pragma once

#include <cadcam/curves/vx2dArc.h>

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

namespace cadcam
{

/// Finds arcs that replace the beginning of a run of points.
///
/// The centres of all circles through the first and the last point of a piece lie on one line. Every point between
/// them, and every line from point to point, admits some stretches of it; the arc's centre lies in the middle of the
/// first stretch that all admit.
class ArcThroughEndsFinder
{
public:
    using Points = std::span<const vxTPoint2d<double>>;

    /// @param run must outlive the finder
    ArcThroughEndsFinder(Points run, double tolerance, double maxRadius) noexcept
        : m_run(run), m_tolerance(tolerance), m_maxRadius(maxRadius)
    {
    }

    /// The arc from the first to the last of so many points that passes all others, and the lines between them, within
    /// the tolerance.
    [[nodiscard]] std::optional<vx2dArc<double>> Find(std::size_t count);

private:
    class Search;

    [[nodiscard]] bool Admits(Search& search, std::size_t last);

    Points m_run;
    double m_tolerance;
    double m_maxRadius;
    std::vector<std::size_t> m_obstacles; ///< the points that refused the latest pieces, the last one first
};

} // namespace cadcam
