/*
 * Tells how far two bodies are apart, exactly or roughly, and whether one is inside the other. The
 * exact search walks both trees of boxes and gathers pairs of triangles in a batch; each time the
 * batch is measured, the limit for further boxes shrinks. The estimate opens a few boxes, the
 * nearest first, and never looks at triangles.
 */
#include <engines/collision/core/nearest.h>

#include <engines/collision/core/winding.h>

#include <algorithm>
#include <cmath>

namespace collision
{
namespace
{

// One point for each piece is enough while the surfaces don't touch, since a piece is then wholly
// inside or wholly outside.
bool HasPieceInside(const Tree& pieces, const Tree& body, const Pose& piecesInBody)
{
    return body.HasInside() &&
           std::ranges::any_of(pieces.GetPointsOfSurfaces(),
                               [&](const Vector& point) { return IsInside(body, piecesInBody.Place(point)); });
}

} // namespace

std::optional<NearestTriangles> FindNearest(const BodyPair& pair, double limit, double enough)
{
    if (pair.first.IsEmpty() || pair.second.IsEmpty())
        return std::nullopt;

    const BoxTests::FindNear findNear = GetBoxTests().findNear;
    TriangleBatch batch(pair);
    NearestTriangles best;
    double squaredBest = limit * limit;
    const double squaredEnough = enough * enough;
    auto floatLimit = static_cast<float>(limit);
    auto squaredFloatLimit = floatLimit * floatLimit;
    bool isFound = false;
    const auto measure = [&]
    {
        batch.Measure(
            [&](const TriangleIds& ids, std::size_t place, const TriangleGaps& gaps)
            {
                if (gaps.squaredDistance[place] >= squaredBest)
                    return;
                squaredBest = gaps.squaredDistance[place];
                best.ids = ids;
                isFound = true;
            });
        floatLimit = static_cast<float>(std::sqrt(squaredBest));
        squaredFloatLimit = floatLimit * floatLimit;
        // Returns whether to go on. Without isFound, a limit no larger than enough would end the
        // search before anything was found.
        return !isFound || squaredBest > squaredEnough;
    };
    const bool isComplete = VisitNearTriangles(
        pair,
        [&](const BoxNode& node, const TurnedBox& box, bool, BoxDistances& distances)
        { return findNear(node, box, pair.slack, floatLimit, distances); },
        [&](float squaredGap) { return squaredGap <= squaredFloatLimit; },
        [&](const TriangleIds& ids) { return !batch.Add(ids) || measure(); });
    // A walk that came to its end may leave pairs in a batch that never got full. One that was
    // stopped has just measured its batch.
    if (isComplete)
        measure();
    if (!isFound)
        return std::nullopt;
    best.distance = std::sqrt(squaredBest);
    return best;
}

double MeasureDistance(const BodyPair& pair, const TriangleIds& ids)
{
    TriangleBatch batch(pair);
    batch.Add(ids);
    double squaredDistance = 0;
    batch.Measure([&](const TriangleIds&, std::size_t place, const TriangleGaps& gaps)
                  { squaredDistance = gaps.squaredDistance[place]; });
    return std::sqrt(squaredDistance);
}

double EstimateDistance(const BodyPair& pair, double enough)
{
    constexpr std::size_t OpenedBoxes = 6;
    struct Candidate
    {
        BoxPlace first;
        BoxPlace second;
        float squaredGap;

        // Turned round, because the heap functions of the standard library put the greatest on
        // top.
        bool operator<(const Candidate& other) const noexcept { return squaredGap > other.squaredGap; }
    };
    // Each round takes one candidate out and adds at most one for each lane, so with the first one
    // this is always enough room.
    std::array<Candidate, OpenedBoxes * BoxNode::Width + 1> waiting; // the nearest on top
    const auto begin = waiting.begin();
    auto end = begin;
    *end++ = {{0, 0}, {0, 0}, 0};
    const BoxTests::FindNear findNear = GetBoxTests().findNear;
    for (std::size_t i = 0; i < OpenedBoxes && begin->squaredGap < enough * enough; ++i)
    {
        std::pop_heap(begin, end);
        const Candidate nearest = *--end;
        const OpenedBox opened(pair, nearest.first, nearest.second);
        if (opened.node == nullptr)
            return std::sqrt(nearest.squaredGap);
        BoxDistances distances;
        for (unsigned all = findNear(*opened.node, opened.other, pair.slack, 1e15F, distances); all != 0;
             all &= all - 1)
        {
            // What lies in a box can't be nearer than the box, so the larger of both gaps still
            // holds. Thus the top of the heap bounds all that is waiting.
            const auto lane = static_cast<std::uint32_t>(std::countr_zero(all));
            *end++ = {opened.GetFirst(nearest.first, lane),
                      opened.GetSecond(nearest.second, lane),
                      std::max(nearest.squaredGap, distances.squaredGaps[lane])};
            std::push_heap(begin, end);
        }
    }
    return std::sqrt(begin->squaredGap);
}

bool IsOneInsideOther(const BodyPair& pair)
{
    return HasPieceInside(pair.second, pair.first, pair.secondInFirst) ||
           HasPieceInside(pair.first, pair.second, GetInverse(pair.secondInFirst));
}

} // namespace collision
