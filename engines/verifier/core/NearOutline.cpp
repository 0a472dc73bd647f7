/*
 * Thins out the outline of a turned sweep to the edges that can matter within a radius of a place.
 * The place is first taken into the plane of the shape, where lines are compared with the foremost
 * one and arcs are judged by the sector they span. Sweeps that aren't turned, or have few edges,
 * come back as they are.
 */
#include <engines/verifier/core/NearOutline.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

constexpr std::size_t FewEdges = 12;

/// Where the place lies in the plane of a flat shape.
ConvexOutline::Direction See(const LocalSweep& sweep, const std::array<float, 3>& place) noexcept
{
    const auto axis = static_cast<std::size_t>(sweep.turningAxis);
    const float along = place[axis];
    const float distance =
        std::hypot(sweep.fromAxis[0] + place[(axis + 1) % 3], sweep.fromAxis[1] + place[(axis + 2) % 3]);
    const auto turn = [&](std::size_t i)
    { return sweep.axes[i][0] * along + sweep.axes[i][1] * distance + sweep.origin[i]; };
    return {turn(0), turn(2)};
}

} // namespace

/// A line counts where it tells more than all others. By how much it lies behind the foremost one changes no faster
/// than their directions differ.
const LocalSweep& NearOutline::Select(const LocalSweep& sweep, const std::array<float, 3>& place, float radius)
{
    if (sweep.turningAxis == TurningAxis::None || sweep.lines.size() + sweep.arcs.size() <= FewEdges)
        return sweep;
    const auto [x, y] = See(sweep, place);
    // Allows for float errors, so that edges in doubt are kept: 1e-3 where x and y add up to 99.
    const float rounding = 1e-5F * (std::abs(x) + std::abs(y) + 1);
    const float reach = radius + rounding;

    m_heights.clear();
    for (const auto& [normal, offset] : sweep.lines)
        m_heights.push_back(normal.radius * x + normal.height * y - offset);
    const auto foremost = static_cast<std::size_t>(std::ranges::max_element(m_heights) - m_heights.begin());
    const ConvexOutline::Direction& direction = sweep.lines[foremost].normal;
    m_lines.clear();
    for (std::size_t i = 0; i < m_heights.size(); ++i)
    {
        const ConvexOutline::Line& line = sweep.lines[i];
        const float behind = m_heights[foremost] - m_heights[i] - rounding;
        const float across = line.normal.radius - direction.radius;
        const float up = line.normal.height - direction.height;
        if (behind <= 0 || behind * behind <= (across * across + up * up) * reach * reach)
            m_lines.push_back(line);
    }
    m_arcs.clear();
    for (const ConvexOutline::Arc& arc : sweep.arcs)
    {
        const float out = x - arc.centre.radius;
        const float up = y - arc.centre.height;
        // The sector between the end normals is widened by the reach on both sides, as the
        // surroundings may extend into it when the place itself doesn't.
        if (arc.firstNormal.radius * up - arc.firstNormal.height * out >= -reach &&
            arc.lastNormal.height * out - arc.lastNormal.radius * up >= -reach)
            m_arcs.push_back(arc);
    }
    m_selected.emplace(sweep);
    m_selected->lines = m_lines;
    m_selected->arcs = m_arcs;
    return *m_selected;
}

}
