/*
 * Finds the nearest crossing of a line with the quads of one tile by splitting each quad into two
 * triangles and testing both. The limit shrinks to the best hit so far, so the order of the quads
 * matters only for equal distances, where the later one wins.
 */
#include <engines/verifier/core/meetsurface.h>

#include <cadcam/values/vectors.h>

namespace verifier
{
namespace
{

struct Meeting
{
    // In lengths of the way, and negative behind the start; the caller applies the range.
    double distance;
    bool isEntering;
};

/// Along edges both triangles are met rather than none.
std::optional<Meeting> MeetTriangle(const std::array<Vector, 3>& corners, const Vector& from, const Vector& way)
{
    constexpr double rounding = 1e-9;
    const Vector first = corners[1] - corners[0];
    const Vector second = corners[2] - corners[0];
    const Vector across = Cross(way, second);
    // Its sign tells the side: it is positive where the way runs against Cross(first, second).
    // Zero means that the line is parallel to the triangle or the triangle has no area.
    const double volume = Dot(first, across);
    if (volume == 0)
        return {};
    const Vector start = from - corners[0];
    // u and v are the shares of the two sides in the meeting point, which lies inside while
    // neither is negative and their sum is at most 1.
    const double u = Dot(start, across) / volume;
    const double v = Dot(way, Cross(start, first)) / volume;
    if (u < -rounding || v < -rounding || u + v > 1 + rounding)
        return {};
    return Meeting{Dot(second, Cross(start, first)) / volume, volume > 0};
}

} // namespace

std::optional<SurfaceHit> MeetSurface(const TileSurfaces& surfaces, std::size_t tile, const Vector& from,
                                      const Vector& way, double first, double last,
                                      const std::function<bool(const TileSurfaces::Quad&)>& isThere)
{
    std::optional<SurfaceHit> hit;
    const auto meet = [&](const TileSurfaces::Quad& quad)
    {
        if (isThere && !isThere(quad))
            return;
        std::array<cadcam::vxTPoint3d<float>, 4> places;
        for (std::size_t i = 0; i < 4; ++i)
            places[i] = surfaces.GetPoint(quad.corners[i]);
        const std::size_t corner = ChooseDiagonal(places, quad.crossing);
        // Both triangles share the diagonal and keep the quad's winding, on which isEntering
        // depends: corner 1 gives 1, 2, 3 and 1, 3, 0.
        for (const std::size_t next : {corner + 1, corner + 2})
        {
            const std::array triangle = {
                Vector(places[corner]), Vector(places[next % 4]), Vector(places[(next + 1) % 4])};
            const std::optional<Meeting> meeting = MeetTriangle(triangle, from, way);
            if (!meeting || meeting->distance < first || meeting->distance > (hit ? hit->distance : last))
                continue;
            const EdgeLook& look = surfaces.GetLook(tile, quad);
            hit = {meeting->distance, meeting->isEntering, Vector(look.normal), look.cause};
        }
    };
    surfaces.ForEachQuad(tile, meet);
    return hit;
}

}
