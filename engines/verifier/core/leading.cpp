/*
 * Measures how far one flat profile runs ahead of another along a direction, by sampling parallel
 * tracks. Each shape is treated as an intersection of half-planes: its lines, plus tangents that
 * stand in for its arcs. A track is clipped by them one after another, and what is left ends at
 * the front of the shape. The greatest difference between the two fronts on a common track is the
 * lead.
 */
#include <engines/verifier/core/leading.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

namespace verifier
{
namespace
{

using Point = cadcam::vxTPoint2d<double>;

constexpr double Infinity = std::numeric_limits<double>::infinity();

/// A line along the way, beside the origin.
struct Track
{
    Point way; ///< of length 1
    // Signed distance from the origin, positive to the left of the way: a place on the track is t
    // * way + beside * (-way.y, way.x).
    double beside;

    /// Shortens the part of the track that lies behind a line.
    void Cut(const Point& normal, double offset, double& start, double& end) const
    {
        constexpr double parallel = 1e-9;
        const double ahead = normal.x * way.x + normal.y * way.y;
        // With the track put into normal * p <= offset, t * ahead <= room remains, so the sign of
        // ahead decides which end is cut.
        const double room = offset - beside * (normal.y * way.x - normal.x * way.y);
        if (ahead > parallel)
            end = std::min(end, room / ahead);
        else if (ahead < -parallel)
            start = std::max(start, room / ahead);
        else if (room < 0)
            end = -Infinity;
    }

    /// Up to where the shape reaches.
    [[nodiscard]] std::optional<double> GetFront(const ConvexOutline& shape) const
    {
        double start = -Infinity;
        double end = Infinity;
        for (const auto& [normal, offset] : shape.lines)
            Cut({normal.radius, normal.height}, offset, start, end);
        for (const auto& [centre, radius, first, last] : shape.arcs)
        {
            const int tangents = radius == 0 ? 2 : 8; // where shapes overlap, lines go on beyond their corner
            // Both end normals are included, which gives nine tangents to a round arc. Tangents
            // never cut into the arc, so the front can only come out slightly too far.
            for (int i = 0; i <= tangents; ++i)
            {
                const double share = static_cast<double>(i) / tangents;
                const Point between = {first.radius + share * (last.radius - first.radius),
                                       first.height + share * (last.height - first.height)};
                const double length = std::hypot(between.x, between.y);
                const Point normal = {between.x / length, between.y / length};
                Cut(normal, normal.x * centre.radius + normal.y * centre.height + radius, start, end);
            }
        }
        return start < end ? std::optional(end) : std::nullopt;
    }

    [[nodiscard]] std::optional<double> GetFront(const Bodies& bodies) const
    {
        // An empty optional compares less than any value, so shapes that the track misses don't
        // count.
        std::optional<double> front;
        for (const ConvexOutline& shape : bodies.outlines)
            front = std::max(front, GetFront(shape));
        return front;
    }
};

} // namespace

double GetLead(const Bodies& one, const Bodies& other, const Point& way)
{
    constexpr int mostTracks = 48;
    const double length = std::hypot(way.x, way.y);
    if (length == 0)
        return 0;
    // Tracks beyond the other bodies could not meet both, so only their reach is covered.
    double reach = 0;
    for (const ConvexOutline& shape : other.outlines)
        reach = std::max(reach, std::hypot(shape.radius, std::max(std::abs(shape.bottom), std::abs(shape.top))));
    double lead = 0;
    for (int i = 0; i < mostTracks; ++i)
    {
        // Tracks run through the middles of 48 equal strips: for a reach of 24 they lie at -23.5,
        // -22.5 and so on up to 23.5.
        const Track track = {{way.x / length, way.y / length}, reach * (2 * (i + 0.5) / mostTracks - 1)};
        const std::optional<double> first = track.GetFront(one);
        const std::optional<double> others = track.GetFront(other);
        if (first && others)
            lead = std::max(lead, *first - *others);
    }
    return lead;
}

}
