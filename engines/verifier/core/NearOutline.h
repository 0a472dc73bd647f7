#pragma once

#include <engines/verifier/core/Sweep.h>

#include <optional>

namespace verifier
{

/// Flat shapes that stand for solids have hundreds of edges, of which few matter around any place.
class NearOutline
{
public:
    /// @param place, radius of the surroundings, as seen from where the sweep is
    /// @returns the sweep, or one that gives the same there with fewer edges. It lasts until the next call
    [[nodiscard]] const LocalSweep& Select(const LocalSweep& sweep, const std::array<float, 3>& place, float radius);

private:
    std::vector<ConvexOutline::Line> m_lines;
    std::vector<ConvexOutline::Arc> m_arcs;
    std::vector<float> m_heights;
    std::optional<LocalSweep> m_selected;
};

}
