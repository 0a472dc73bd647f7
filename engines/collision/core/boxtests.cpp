/*
 * Compares one box with the eight of a node, several at a time, and returns a bit for each that
 * may come near enough. Gaps works out what separates them along the face directions of both.
 * FindNear judges that at one moment, while FindNearOnTheWay first takes off what the motion can
 * close in half the time. Both are templates over the lane type. Thin wrappers instantiate them
 * for four and eight floats, and GetBoxTests chooses between the two tables.
 */
#include <engines/collision/core/boxtests.h>

#include <engines/collision/core/lanes.h>

namespace collision
{
namespace
{

struct FloatVector
{
    float x;
    float y;
    float z;
};

// Drops the fourth number, which means nothing. Inlining is forced here and in the templates
// below, so that their code takes on the instruction set of the wrapper that calls them.
[[gnu::always_inline]] inline FloatVector ToVector(const TurnedBox::Vector& values) noexcept
{
    return {values[0], values[1], values[2]};
}

template <class Lanes, class Rows>
[[gnu::always_inline]] inline Vectors<Lanes> LoadVectors(const Rows& rows, std::size_t first) noexcept
{
    return {Load<Lanes>(&rows[0][first]), Load<Lanes>(&rows[1][first]), Load<Lanes>(&rows[2][first])};
}

/// The gaps that the planes along the faces leave. Below 0 the boxes overlap in that direction.
template <class Lanes>
struct Gaps
{
    Lanes ofNode[3]; ///< along the axes of the node's boxes
    Lanes ofBox[3];
    Vectors<Lanes> axes[3];
    Vectors<Lanes> centres;
    Lanes squaredBetweenCentres;

    [[gnu::always_inline]] Gaps(const BoxNode& node, std::size_t first, const TurnedBox& box, float slack) noexcept
    {
        axes[0] = LoadVectors<Lanes>(node.axes[0], first);
        axes[1] = LoadVectors<Lanes>(node.axes[1], first);
        axes[2] = CrossEach(axes[0], axes[1]);
        centres = LoadVectors<Lanes>(node.centre, first);
        const Vectors<Lanes> between = {
            box.centre[0] - centres.x, box.centre[1] - centres.y, box.centre[2] - centres.z};

        squaredBetweenCentres = DotEach(between, between);

        const Lanes halfSizes[3] = {Load<Lanes>(&node.halfSize[0][first]),
                                    Load<Lanes>(&node.halfSize[1][first]),
                                    Load<Lanes>(&node.halfSize[2][first])};
        for (std::size_t j = 0; j < 3; ++j)
            ofBox[j] = Abs(DotEach(between, ToVector(box.axes[j]))) - (box.halfSize[j] + slack);
        for (std::size_t k = 0; k < 3; ++k)
        {
            // Along an axis, the gap is the distance between the centres less the half widths of
            // both boxes. Parallel boxes with half sizes 1 and 2 and centres 5 apart leave 5 - 1 -
            // 2 = 2, less the slack. For turned boxes each half size counts by its cosine, and the
            // same nine cosines serve both sets of gaps.
            ofNode[k] = Abs(DotEach(axes[k], between)) - halfSizes[k] - slack;
            for (std::size_t j = 0; j < 3; ++j)
            {
                const Lanes cosine = Abs(DotEach(axes[k], ToVector(box.axes[j])));
                ofNode[k] -= cosine * box.halfSize[j];
                ofBox[j] -= cosine * halfSizes[k];
            }
        }
    }

    [[nodiscard]] [[gnu::always_inline]] Lanes GetSquaredDistance() const noexcept
    {
        // Neither diagonal exceeds the true distance, so the larger one is the better bound.
        return Max(GetSquaredDiagonal(ofNode), GetSquaredDiagonal(ofBox));
    }

private:
    [[gnu::always_inline]] static Lanes GetSquaredDiagonal(const Lanes (&gaps)[3]) noexcept
    {
        // An overlap has to count as 0, since its square would pass for a distance: gaps of 3, -5
        // and 4 give 9 + 0 + 16 = 25, not 50.
        const Lanes x = Max(gaps[0], Lanes{});
        const Lanes y = Max(gaps[1], Lanes{});
        const Lanes z = Max(gaps[2], Lanes{});
        return x * x + y * y + z * z;
    }
};

template <class Lanes>
[[gnu::always_inline]] inline unsigned FindNear(const BoxNode& node, const TurnedBox& box, float slack, float limit,
                                                BoxDistances& distances) noexcept
{
    unsigned near = 0;
    for (std::size_t first = 0; first < BoxNode::Width; first += LaneCount<Lanes>)
    {
        const Gaps<Lanes> gaps(node, first, box, slack);
        const Lanes squared = gaps.GetSquaredDistance();
        Store(squared, &distances.squaredGaps[first]);
        Store(gaps.squaredBetweenCentres, &distances.squaredBetweenCentres[first]);
        // With four lanes the second round starts at first = 4, which moves its bits 0 to 3 to 4
        // to 7. Distances are stored for all boxes, near or not.
        near |= GetBits(squared <= limit * limit) << first;
    }
    return near;
}

template <class Lanes>
[[gnu::always_inline]] inline unsigned FindNearOnTheWay(const BoxNode& node, const TurnedBox& box, float slack,
                                                        float limit, const Approach& approach,
                                                        BoxDistances& distances) noexcept
{
    const FloatVector w = ToVector(approach.angular);
    const FloatVector v = ToVector(approach.linear);
    const FloatVector c = ToVector(box.centre);
    // Speed of the box's centre as seen from the node. Other points of the box differ from it by
    // at most boxSpread.
    const FloatVector boxSpeed = {
        w.y * c.z - w.z * c.y + v.x, w.z * c.x - w.x * c.z + v.y, w.x * c.y - w.y * c.x + v.z};
    const float boxSpread = approach.angularLength * box.radius + approach.boxDrift;
    const float squaredSpeed = boxSpeed.x * boxSpeed.x + boxSpeed.y * boxSpeed.y + boxSpeed.z * boxSpeed.z;
    const float boxFastest = _mm_cvtss_f32(_mm_sqrt_ss(_mm_set_ss(squaredSpeed))) + boxSpread;

    unsigned near = 0;
    for (std::size_t first = 0; first < BoxNode::Width; first += LaneCount<Lanes>)
    {
        const Gaps<Lanes> gaps(node, first, box, slack);
        const Vectors<Lanes>& p = gaps.centres;
        const Vectors<Lanes> speeds = {
            w.y * p.z - w.z * p.y + v.x, w.z * p.x - w.x * p.z + v.y, w.x * p.y - w.y * p.x + v.z};
        const Lanes spreads = approach.angularLength * Load<Lanes>(&node.radius[first]) + approach.nodeDrift;
        const Lanes fastest = Sqrt(DotEach(speeds, speeds)) + spreads;

        // What is left of each gap, at worst. Those along the axes of a box shrink by the speed in their direction
        // only.
        const float alongNode = boxSpread + approach.nodeTurn * boxFastest;
        const Lanes alongBox = spreads + approach.boxTurn * fastest;
        // The time runs both ways from the moment looked at, hence the absolute speed. A gap of 3
        // at a speed of 4 and a halfTime of 0.5 leaves 3 - 2 = 1, before the spread is taken off.
        // The largest of the six remainders decides, because a single plane that stays free keeps
        // the boxes apart.
        Lanes left = gaps.ofNode[0] - approach.halfTime * (Abs(DotEach(gaps.axes[0], boxSpeed)) + alongNode);
        for (std::size_t k = 1; k < 3; ++k)
            left = Max(left, gaps.ofNode[k] - approach.halfTime * (Abs(DotEach(gaps.axes[k], boxSpeed)) + alongNode));
        for (std::size_t j = 0; j < 3; ++j)
            left =
                Max(left, gaps.ofBox[j] - approach.halfTime * (Abs(DotEach(speeds, ToVector(box.axes[j]))) + alongBox));

        const Lanes squared = gaps.GetSquaredDistance();
        Store(squared, &distances.squaredGaps[first]);
        Store(gaps.squaredBetweenCentres, &distances.squaredBetweenCentres[first]);
        // Both speeds bound how fast the boxes can near each other, so the smaller may be used.
        // This second test rejects boxes that are far apart only diagonally, which no single gap
        // shows.
        const Lanes reach = limit + approach.halfTime * Min(fastest, boxFastest + Lanes{});
        near |= GetBits((left <= limit) & (squared <= reach * reach)) << first;
    }
    return near;
}

unsigned FindNearPlain(const BoxNode& node, const TurnedBox& box, float slack, float limit, BoxDistances& distances)
{
    return FindNear<FourFloats>(node, box, slack, limit, distances);
}

unsigned FindNearOnTheWayPlain(const BoxNode& node, const TurnedBox& box, float slack, float limit,
                               const Approach& approach, BoxDistances& distances)
{
    return FindNearOnTheWay<FourFloats>(node, box, slack, limit, approach, distances);
}

// May only run on a processor with AVX2. The target doesn't turn on FMA, so products and sums
// round as in the plain variant.
[[gnu::target("avx2")]] unsigned FindNearAvx2(const BoxNode& node, const TurnedBox& box, float slack, float limit,
                                              BoxDistances& distances)
{
    return FindNear<EightFloats>(node, box, slack, limit, distances);
}

[[gnu::target("avx2")]] unsigned FindNearOnTheWayAvx2(const BoxNode& node, const TurnedBox& box, float slack,
                                                      float limit, const Approach& approach, BoxDistances& distances)
{
    return FindNearOnTheWay<EightFloats>(node, box, slack, limit, approach, distances);
}

}

const BoxTests& GetPlainBoxTests() noexcept
{
    static constexpr BoxTests tests = {FindNearPlain, FindNearOnTheWayPlain};
    return tests;
}

const BoxTests& GetBoxTests() noexcept
{
    static constexpr BoxTests fast = {FindNearAvx2, FindNearOnTheWayAvx2};
    // Asked at the first call and then kept. Without this check, a processor that lacks AVX2 would
    // meet instructions it can't execute.
    static const bool isFast = __builtin_cpu_supports("avx2") != 0;
    return isFast ? fast : GetPlainBoxTests();
}

} // namespace collision
