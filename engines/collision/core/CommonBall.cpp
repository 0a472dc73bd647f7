#include <engines/collision/core/CommonBall.h>

#include <engines/collision/core/nearest.h>
#include <engines/collision/core/winding.h>

#include <algorithm>

namespace collision
{
namespace
{

constexpr double WantedReserve = 1.5; ///< of the width, which will do for more steps
constexpr unsigned MostFailures = 6;  ///< after which the pause grows no longer

const Tree& GetPointTree()
{
    static const Tree tree(cadcam::vxTMesh<float>(
        {{0, 0, 0}}, {{.points = {0, 0, 0}, .normal = {}}}, measures::vxMeasurable::Units::Metric));
    return tree;
}

/// How deep a point lies within a body, and below 0 how far outside.
/// @param limit greater values don't matter
double MeasureDepth(const Tree& tree, const Vector& point, double limit)
{
    const std::optional<NearestTriangles> nearest = FindNearest({tree, GetPointTree(), {{}, point}}, limit, 0);
    const double distance = nearest ? nearest->distance : limit;
    return IsInside(tree, point) ? distance : -distance;
}

bool IsFirstSmaller(const BodyPair& pair) noexcept
{
    return pair.first.GetRadius() <= pair.second.GetRadius();
}

/// Of the greatest ball about this point. Below 0 where the bodies have nothing in common.
double MeasureWidth(const BodyPair& pair, const Vector& centre, double limit)
{
    const bool isInFirst = IsFirstSmaller(pair);
    const Vector inFirst = isInFirst ? centre : pair.secondInFirst.Place(centre);
    const Vector inSecond = isInFirst ? pair.secondInFirst.PlaceBack(centre) : centre;
    const double ofFirst = MeasureDepth(pair.first, inFirst, limit / 2);
    return ofFirst <= 0 ? 2 * ofFirst : 2 * std::min(ofFirst, MeasureDepth(pair.second, inSecond, limit / 2));
}

} // namespace

std::size_t CommonBall::CountProvenDepths(const BodyPair& pair, std::span<const double> depths)
{
    if (!m_isKnown || depths.empty())
        return 0;
    const double width = MeasureWidth(pair, m_centre, depths.back() + 3 * ContactDistance) - 2 * ContactDistance;
    return static_cast<std::size_t>(std::ranges::lower_bound(depths, width) - depths.begin());
}

/// Where an edge of one of the triangles that touch passes through the other.
Vector CommonBall::FindStart(const BodyPair& pair, double limit) const
{
    const std::optional<NearestTriangles> touching = FindNearest(pair, 2 * ContactDistance, ContactDistance);
    const bool isInFirst = IsFirstSmaller(pair);
    Vector best = (isInFirst ? pair.first : pair.second).GetCentre();
    if (!touching)
        return best;
    std::array<std::array<Vector, 3>, 2> triangles;
    for (std::size_t corner = 0; corner < 3; ++corner)
    {
        const Vector first(pair.first.GetTriangles()[touching->ids.first][corner]);
        const Vector second(pair.second.GetTriangles()[touching->ids.second][corner]);
        triangles[0][corner] = isInFirst ? first : pair.secondInFirst.PlaceBack(first);
        triangles[1][corner] = isInFirst ? pair.secondInFirst.Place(second) : second;
    }
    double greatest = -std::numeric_limits<double>::infinity();
    for (const auto& [edges, face] : {std::pair(triangles[0], triangles[1]), std::pair(triangles[1], triangles[0])})
    {
        const Vector normal = Cross(face[1] - face[0], face[2] - face[1]);
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const Vector& from = edges[corner];
            const Vector& to = edges[(corner + 1) % 3];
            const double start = Dot(normal, from - face[0]);
            const double end = Dot(normal, to - face[0]);
            if ((start > 0) == (end > 0))
                continue;
            const Vector place = from + start / (start - end) * (to - from);
            if (const double width = MeasureWidth(pair, place, limit); width > greatest)
            {
                greatest = width;
                best = place;
            }
        }
    }
    return best;
}

void CommonBall::Fit(const BodyPair& pair, double depth)
{
    if (m_pause > 0)
    {
        --m_pause;
        return;
    }
    if (!pair.first.HasInside() || !pair.second.HasInside())
        return;
    const double wanted = WantedReserve * depth;
    if (!m_isKnown)
        m_centre = FindStart(pair, 2 * wanted);
    double width = MeasureWidth(pair, m_centre, 2 * wanted);
    for (double step = depth; width < wanted && step > depth / 20;)
    {
        const double before = width;
        for (const Vector& way : {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}})
            for (const double length : {step, -step})
            {
                const Vector next = m_centre + length * way;
                if (const double there = MeasureWidth(pair, next, 2 * wanted); there > width)
                {
                    width = there;
                    m_centre = next;
                }
            }
        if (width <= before)
            step /= 2;
    }
    m_isKnown = width > depth + 3 * ContactDistance;
    m_failures = m_isKnown ? 0 : std::min(m_failures + 1, MostFailures);
    m_pause = m_isKnown ? 0 : 1U << m_failures;
}

} // namespace collision
