/*
 * Both ends of each piece are listed by x once; then Connect picks a seed, Grow lengthens it on
 * both sides, and FindNearest looks up the closest free end by binary search in that list. The
 * list stays as the constructor sorted it, while Append marks pieces in m_isUsed, which keeps them
 * out of further chains. Append also turns pieces in place, so the isEnd of a listed end holds
 * only while its piece is free.
 */
#include <cadcam/contours/ContourPiecesConnector.h>

#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <compare>
#include <iterator>
#include <ranges>
#include <tuple>
#include <utility>

namespace cadcam
{
namespace
{

using Elements = ContourPiecesConnector::Elements;

vx2dContour<double> Join(Elements first, Elements second)
{
    std::ranges::move(second, std::back_inserter(first));
    return vx2dContour<double>(std::move(first));
}

} // namespace

// m_isUsed can take its size from m_pieces only because that member is declared, and so
// initialised, earlier.
ContourPiecesConnector::ContourPiecesConnector(Elements pieces, double tolerance)
    : m_pieces(std::move(pieces)), m_tolerance(tolerance), m_isUsed(m_pieces.size())
{
    m_ends.reserve(2 * m_pieces.size());
    for (std::size_t piece = 0; piece < m_pieces.size(); ++piece)
    {
        m_ends.push_back({m_pieces[piece]->GetStartPoint(), piece, false});
        m_ends.push_back({m_pieces[piece]->GetEndPoint(), piece, true});
    }
    std::ranges::sort(m_ends, IsBefore);
}

std::vector<vx2dContour<double>> ContourPiecesConnector::Connect()
{
    std::vector<vx2dContour<double>> chains;
    for (auto first = m_ends.begin(); first != m_ends.end();)
    {
        // The width of a column counts from its first end: with a tolerance of 0.1, the x values
        // 0, 0.08 and 0.15 give a column of two, and 0.15 opens the next. The negated comparison
        // makes a NaN end the column, too.
        const auto last =
            std::find_if(std::next(first),
                         m_ends.end(),
                         [&](const PieceEnd& end) { return !(std::abs(first->point.x - end.point.x) <= m_tolerance); });
        // Sorts a copy by y, as FindNearest relies on m_ends staying in the order of IsBefore.
        std::vector<PieceEnd> column(first, last);
        std::ranges::stable_sort(
            column, [](const PieceEnd& a, const PieceEnd& b) { return std::weak_order(a.point.y, b.point.y) < 0; });
        for (const PieceEnd& end : column)
            if (!end.isEnd && !m_isUsed[end.piece])
                chains.push_back(Grow(end));
        first = last;
    }
    return chains;
}

/// Coordinates that are no numbers get a place, too, so that sorting is safe.
bool ContourPiecesConnector::IsBefore(const PieceEnd& a, const PieceEnd& b) noexcept
{
    if (const auto order = std::weak_order(a.point.x, b.point.x); order != 0)
        return order < 0;
    if (const auto order = std::weak_order(a.point.y, b.point.y); order != 0)
        return order < 0;
    // Ends at the same place still get a fixed order, so the chains don't depend on how the sort
    // treats equals.
    return std::tie(a.piece, a.isEnd) < std::tie(b.piece, b.isEnd);
}

vx2dContour<double> ContourPiecesConnector::Grow(const PieceEnd& seed)
{

    Elements forward;
    Elements backward; // its pieces lead away from the seed
    Append(forward, seed);
    Point start = forward.front()->GetStartPoint();
    Point end = forward.front()->GetEndPoint();

    std::optional<Neighbour> next = FindNearest(end);
    std::optional<Neighbour> previous = FindNearest(start);
    // Both sides may have chosen the same piece, so each is checked after every step. A side
    // without a neighbour needs no new search: its point stays, and used pieces don't become free
    // again.
    const auto update = [this](std::optional<Neighbour>& neighbour, const Point& point)
    {
        if (neighbour && m_isUsed[neighbour->end.piece])
            neighbour = FindNearest(point);
    };
    while (next || previous)
    {
        // On a near tie the chain grows forwards.
        if (next && (!previous || next->distance - Rounding <= previous->distance))
        {
            Append(forward, next->end);
            end = forward.back()->GetEndPoint();
        }
        else
        {
            Append(backward, previous->end);
            start = backward.back()->GetEndPoint();
        }
        update(next, end);
        update(previous, start);
    }

    vx2dContour<double> before(std::move(backward));
    before.Reverse();
    // With seed A, then B forwards and C, D backwards, an open chain becomes D C A B, but a closed
    // one A B D C, so that it starts with the seed.
    const bool isClosed = GetLength(end - start) <= m_tolerance;
    return isClosed ? Join(std::move(forward), std::move(before).GetElements())
                    : Join(std::move(before).GetElements(), std::move(forward));
}

/// Searches from the point's own place to both sides at once; among ends at the same distance the first one found
/// counts.
auto ContourPiecesConnector::FindNearest(const Point& point) const -> std::optional<Neighbour>
{
    std::optional<Neighbour> nearest;
    const auto examine = [&](const PieceEnd& end)
    {
        if (m_isUsed[end.piece])
            return;
        const double distance = GetLength(end.point - point);
        if (distance <= m_tolerance && (!nearest || distance < nearest->distance))
            nearest = {end, distance};
    };
    const auto isInReach = [&](const PieceEnd& end) { return std::abs(end.point.x - point.x) <= m_tolerance; };

    auto right = std::ranges::upper_bound(m_ends, PieceEnd{point, 0, false}, IsBefore);
    auto left = std::make_reverse_iterator(right);
    while (true)
    {
        const bool isLeftInReach = left != m_ends.rend() && isInReach(*left);
        const bool isRightInReach = right != m_ends.end() && isInReach(*right);
        // An end out of reach in x alone is too far away altogether, and so are those beyond it.
        if ((!isLeftInReach && !isRightInReach) || (nearest && nearest->distance == 0))
            return nearest;
        if (isLeftInReach)
            examine(*left++);
        if (isRightInReach)
            examine(*right++);
    }
}

void ContourPiecesConnector::Append(Elements& side, const PieceEnd& end)
{
    if (end.isEnd)
        m_pieces[end.piece]->Reverse();
    side.push_back(m_pieces[end.piece]);
    m_isUsed[end.piece] = true;
}

} // namespace cadcam
