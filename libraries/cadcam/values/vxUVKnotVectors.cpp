/*
 * Holds the knots of both directions; SetKnotCounts has to come first, since setting a knot never
 * makes a vector grow.
 */
#include <cadcam/values/vxUVKnotVectors.h>

#include <cadcam/errors/vxcadcamException.h>

namespace
{

void SetKnot(std::vector<double>& knots, std::size_t index, double knot)
{
    constexpr std::uint32_t IndexOutOfBounds = 2052;
    if (index >= knots.size())
        throw vxcadcamException(IndexOutOfBounds);
    knots[index] = knot;
}

} // namespace

void vxUVKnotVectors::SetKnotCounts(std::size_t u, std::size_t v)
{
    constexpr std::uint32_t NoKnots = 2252;
    // Both counts are checked before either vector is resized, so that a bad v can't leave only u
    // changed.
    if (u == 0 || v == 0)
        throw vxcadcamException(NoKnots);
    m_u.resize(u);
    m_v.resize(v);
}

void vxUVKnotVectors::SetUKnot(std::size_t index, double knot)
{
    SetKnot(m_u, index, knot);
}

void vxUVKnotVectors::SetVKnot(std::size_t index, double knot)
{
    SetKnot(m_v, index, knot);
}
