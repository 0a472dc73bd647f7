/*
 * Sorts boxes from behind to the front as the viewer sees them, so that transparent things can be
 * drawn over each other. Add turns a box into the viewer's coordinates and stores it.
 * SortFromBehind sorts by height and then, through AppendWithThoseBehind, puts before each piece
 * those that IsBehind finds behind it. IsBehind looks for a plane between two boxes; without one
 * it leaves the answer to IsBehindWithin, which may ask IsBefore to follow ways through the outer
 * one's surface.
 */
#include <mmedia/drawing/SeenPieces.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

using namespace mmedia;

namespace
{

constexpr SeenPieces::Point ToViewer{0, 0, 1};

} // namespace

float SeenPieces::Seen::GetReach(const Point& direction) const
{
    float reach = 0;
    for (std::size_t i = 0; i < halves.size(); ++i)
        reach += halves[i] * std::abs(Dot(directions[i], direction));
    return reach;
}

void SeenPieces::Add(const Box& box, const Matrix& toView, Piece piece, const SurfaceCells* surface)
{
    const Point size = box.max - box.min;
    const std::array<float, 3> lengths = {size.x, size.y, size.z};
    Seen seen{.center = box.min + 0.5F * size,
              .directions = {},
              .halves = {},
              .reach = {},
              .height = 0,
              .piece = piece,
              .surface = surface};
    seen.center.Transform(toView);
    for (std::size_t i = 0; i < lengths.size(); ++i)
    {
        // Column i is where the matrix takes edge i, so its length is the scale along that edge.
        // An edge scaled to 0 gets a null direction, which IsBehind skips because its slope is 0.
        const Point edge{toView(0, i), toView(1, i), toView(2, i)};
        const float scale = GetLength(edge);
        seen.halves[i] = scale * lengths[i] / 2;
        seen.directions[i] = scale > 0 ? 1 / scale * edge : Point();
    }
    seen.reach = {seen.GetReach({1, 0, 0}), seen.GetReach({0, 1, 0}), seen.GetReach(ToViewer)};
    // With its middle at z = 10 and a reach of 2, a piece has the height 10 as All, 8 as Back and
    // 12 as Front.
    seen.height = seen.center.z + (piece == Piece::All ? 0 : piece == Piece::Back ? -seen.reach.z : seen.reach.z);
    m_pieces.push_back(seen);
}

std::vector<std::size_t> SeenPieces::SortFromBehind() const
{
    std::vector<std::size_t> byHeight(m_pieces.size());
    std::iota(byHeight.begin(), byHeight.end(), std::size_t{0});
    std::ranges::stable_sort(byHeight, {}, [&](std::size_t piece) { return m_pieces[piece].height; });

    constexpr std::size_t mostCompared = 4000; // each with all others, in some hundredths of a second
    // Comparing pairs grows with the square of the count, and the recursion can go as deep as
    // there are pieces. Beyond the limit the heights alone decide.
    if (m_pieces.size() > mostCompared)
        return byHeight;

    std::vector<std::size_t> sorted;
    std::vector<bool> isTaken(m_pieces.size());
    for (const std::size_t piece : byHeight)
        AppendWithThoseBehind(piece, byHeight, isTaken, sorted);
    return sorted;
}

/// Three pieces may each hide the next one. There the lowest comes first.
void SeenPieces::AppendWithThoseBehind(std::size_t piece, const std::vector<std::size_t>& byHeight,
                                       std::vector<bool>& isTaken, std::vector<std::size_t>& sorted) const
{
    if (isTaken[piece])
        return;
    // Set before the recursion, so that a ring of pieces that hide each other comes to an end. The
    // piece itself is appended after the loop, once those behind it are in place.
    isTaken[piece] = true;
    for (const std::size_t other : byHeight)
        if (!isTaken[other] && IsBehind(m_pieces[other], m_pieces[piece]))
            AppendWithThoseBehind(other, byHeight, isTaken, sorted);
    sorted.push_back(piece);
}

/// False where neither hides the other.
bool SeenPieces::IsBehind(const Seen& a, const Seen& b)
{
    const Point way = b.center - a.center;
    if (std::abs(way.x) >= a.reach.x + b.reach.x || std::abs(way.y) >= a.reach.y + b.reach.y)
        return false;

    // Parts that stand in each other a little, as in a vice, are told apart, too.
    constexpr float mostShared = 0.5F; // of the smaller one
    constexpr float rounding = 1e-4F;  // of the larger one
    constexpr float leastSlope = 1e-3F;
    float leastOverlap = 1;
    std::optional<bool> isBehind;
    for (const auto& directions : {a.directions, b.directions})
        for (const Point& direction : directions)
        {
            const float slope = Dot(direction, ToViewer);
            if (std::abs(slope) < leastSlope)
                continue;
            const auto [smaller, larger] = std::minmax({a.GetReach(direction), b.GetReach(direction)});
            const float distance = Dot(way, direction);
            // An overlap below 0 is a gap, and one below 1 still counts as apart. Halves of 1 and
            // 5 tolerate 2 * (0.5 + 0.0005) = 1.001: at a distance of 5.5 the overlap is 0.5 /
            // 1.001 and the direction counts, at 4.9 it is 1.1 / 1.001 and doesn't.
            const float tolerated = 2 * (mostShared * smaller + rounding * larger);
            const float overlap = (smaller + larger - std::abs(distance)) / tolerated;
            // Negated so that NaN is skipped, too, as from 0 / 0 for two flat boxes in one plane.
            if (!(overlap < leastOverlap))
                continue;
            leastOverlap = overlap;
            // True when b lies on the viewer's side of the plane. Turning the direction round
            // changes both signs, so the result stays.
            isBehind = (distance > 0) == (slope > 0);
        }
    return isBehind ? *isBehind : IsBehindWithin(a, b);
}

/// Where one lies in the other.
bool SeenPieces::IsBehindWithin(const Seen& a, const Seen& b)
{
    const auto getSize = [](const Seen& seen) { return seen.halves[0] + seen.halves[1] + seen.halves[2]; };
    const bool isOuter = getSize(a) > getSize(b);
    const Seen& outer = isOuter ? a : b;
    const Seen& inner = isOuter ? b : a;
    // Back and Front of one box have the same size, so their heights set the order.
    if (outer.surface == nullptr || getSize(a) == getSize(b))
        return a.height < b.height;
    // The bracket tells whether the outer one is behind. If a is the inner one, the answer is
    // turned round.
    return isOuter == (outer.piece == Piece::Back || !IsBefore(outer, inner));
}

/// Whether most of the inner one is seen through the surface of the outer one.
bool SeenPieces::IsBefore(const Seen& outer, const Seen& inner)
{
    constexpr float share = 0.6F; // of the way from the middle to the corners
    constexpr int mostCorners = 4;
    const auto toBox = [&](const Point& vector)
    {
        // A length of 1.2 along an edge whose half is 2 becomes the share 1.2 / 4 = 0.3, and with
        // 0.5 added for the middle the place 0.8. An edge without length gives the place 0.5,
        // where SurfaceCells puts flat meshes.
        const auto divide = [&](std::size_t i)
        { return outer.halves[i] > 0 ? Dot(vector, outer.directions[i]) / (2 * outer.halves[i]) : 0; };
        return Point{divide(0), divide(1), divide(2)};
    };
    const Point direction = toBox(ToViewer);
    int covered = 0;
    for (const float x : {-share, share})
        for (const float y : {-share, share})
            for (const float z : {-share, share})
            {
                const Point corner = inner.center - outer.center + x * inner.halves[0] * inner.directions[0] +
                                     y * inner.halves[1] * inner.directions[1] +
                                     z * inner.halves[2] * inner.directions[2];
                covered += outer.surface->IsMet(toBox(corner) + Point{0.5F, 0.5F, 0.5F}, direction) ? 1 : 0;
            }
    return covered >= mostCorners;
}
