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

/// A triangle in the frame of the smaller body.
class Face
{
public:
    Face(const Tree& tree, std::uint32_t triangle) : m_side(tree.GetInnerSide(triangle))
    {
        std::ranges::transform(
            tree.GetTriangles()[triangle], m_corners.begin(), [](const auto& corner) { return Vector(corner); });
    }

    template <class Place>
    void Move(const Place& place)
    {
        std::ranges::transform(m_corners, m_corners.begin(), place);
    }

    /// To where the body is, with the length 1. 0 for a triangle that bounds none.
    [[nodiscard]] Vector GetInwards() const noexcept
    {
        const Vector normal = GetNormal();
        const double length = GetLength(normal);
        return length == 0 ? Vector() : -m_side / length * normal;
    }

    /// Where its edges pass through the plane of the other.
    [[nodiscard]] std::vector<Vector> FindCrossings(const Face& other) const
    {
        std::vector<Vector> crossings;
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const Vector& from = m_corners[corner];
            const Vector& to = m_corners[(corner + 1) % 3];
            const double start = Dot(other.GetNormal(), from - other.m_corners[0]);
            const double end = Dot(other.GetNormal(), to - other.m_corners[0]);
            if ((start > 0) != (end > 0))
                crossings.push_back(from + start / (start - end) * (to - from));
        }
        return crossings;
    }

private:
    [[nodiscard]] Vector GetNormal() const noexcept
    {
        return Cross(m_corners[1] - m_corners[0], m_corners[2] - m_corners[1]);
    }

    std::array<Vector, 3> m_corners;
    double m_side;
};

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

/// A ball of this radius that lies behind both of two triangles which touch, if nothing else is in its way.
Vector CommonBall::FindStart(const BodyPair& pair, double radius)
{
    const bool isInFirst = IsFirstSmaller(pair);
    const std::optional<NearestTriangles> touching = FindNearest(pair, 2 * ContactDistance, ContactDistance);
    if (!touching)
        return (isInFirst ? pair.first : pair.second).GetCentre();
    Face first(pair.first, touching->ids.first);
    Face second(pair.second, touching->ids.second);
    if (isInFirst)
        second.Move([&](const Vector& corner) { return pair.secondInFirst.Place(corner); });
    else
        first.Move([&](const Vector& corner) { return pair.secondInFirst.PlaceBack(corner); });
    const Vector inwards = first.GetInwards() + second.GetInwards();
    const Vector offset = 2 * radius / std::max(GetSquaredLength(inwards), 0.01) * inwards;

    Vector best;
    double greatest = -std::numeric_limits<double>::infinity();
    for (const auto& [edges, face] : {std::pair(&first, &second), std::pair(&second, &first)})
        for (const Vector& place : edges->FindCrossings(*face))
            if (const double width = MeasureWidth(pair, place + offset, 2 * radius); width > greatest)
            {
                greatest = width;
                best = place + offset;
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
        m_centre = FindStart(pair, wanted / 2);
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
