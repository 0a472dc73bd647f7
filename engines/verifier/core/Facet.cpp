/*
 * Prepares the plane and edges of a triangle once, so that heights and distances to it take few
 * steps.
 */
#include <engines/verifier/core/Facet.h>

#include <algorithm>
#include <cmath>

namespace verifier
{

Facet::Facet(const std::array<Vector, 3>& corners) : m_corners(corners)
{
    for (const Vector& corner : corners)
        m_box.Extend(corner);
    const Vector normal = Cross(corners[1] - corners[0], corners[2] - corners[0]);
    if (const double length = GetLength(normal); length > 0)
        m_normal = 1 / length * normal;
    // Points to the inside whichever way the corners turn, since the normal turns with them.
    for (std::size_t i = 0; i < 3; ++i)
        m_inwards[i] = Cross(m_normal, corners[(i + 1) % 3] - corners[i]);
}

double Facet::GetDistance(const Vector& place) const noexcept
{
    // Without a normal all products below would be 0 and each place would count as inside, at
    // height 0.
    bool isInside = m_normal != Vector();
    for (std::size_t i = 0; i < 3; ++i)
        isInside &= Dot(place - m_corners[i], m_inwards[i]) >= 0;
    if (isInside)
        return std::abs(GetHeight(place));

    double nearest = std::numeric_limits<double>::max();
    for (std::size_t i = 0; i < 3; ++i)
    {
        const Vector way = m_corners[(i + 1) % 3] - m_corners[i];
        const Vector fromStart = place - m_corners[i];
        const double length = GetSquaredLength(way);
        // Clamped to stay on the edge; one without length counts as its corner.
        const double part = length > 0 ? std::clamp(Dot(fromStart, way) / length, 0.0, 1.0) : 0;
        nearest = std::min(nearest, GetSquaredLength(fromStart - part * way));
    }
    return std::sqrt(nearest);
}

}
