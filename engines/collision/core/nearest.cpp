#include <engines/collision/core/nearest.h>

#include <engines/collision/core/winding.h>

#include <algorithm>
#include <cmath>

namespace collision
{
namespace
{

bool HasPieceInside(const Tree& pieces, const Tree& body, const Pose& piecesInBody)
{
    return body.HasInside() &&
           std::ranges::any_of(pieces.GetPointsOfPieces(),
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
        return squaredBest > squaredEnough;
    };
    const bool isComplete = VisitNearTriangles(
        pair,
        [&](const BoxNode& node, const TurnedBox& box, bool, BoxNode::Row& squaredGaps)
        { return findNear(node, box, pair.slack, floatLimit, squaredGaps); },
        [&](float squaredGap) { return squaredGap <= squaredFloatLimit; },
        [&](std::uint32_t first, std::uint32_t second) { return !batch.Add({first, second}) || measure(); });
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

bool IsOneInsideOther(const BodyPair& pair)
{
    return HasPieceInside(pair.second, pair.first, pair.secondInFirst) ||
           HasPieceInside(pair.first, pair.second, GetInverse(pair.secondInFirst));
}

} // namespace collision
