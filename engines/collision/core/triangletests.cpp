#include <engines/collision/core/triangletests.h>

#include <engines/collision/core/lanes.h>

namespace collision
{
namespace
{

template <class Lanes>
struct LaneCorners
{
    Vectors<Lanes> points[3];
    Vectors<Lanes> edges[3]; ///< from each corner to the next
    Lanes inverseSquares[3]; ///< 1 / length² of the edges, 0 for one without length

    [[gnu::always_inline]] LaneCorners(const TrianglePairs::Corners& corners, std::size_t first) noexcept
    {
        for (std::size_t i = 0; i < 3; ++i)
            points[i] = {Load<Lanes>(&corners[i][0][first]),
                         Load<Lanes>(&corners[i][1][first]),
                         Load<Lanes>(&corners[i][2][first])};
        for (std::size_t i = 0; i < 3; ++i)
        {
            edges[i] = points[(i + 1) % 3] - points[i];
            const Lanes square = DotEach(edges[i], edges[i]);
            inverseSquares[i] = square > Lanes{} ? 1 / square : Lanes{};
        }
    }
};

template <class Lanes>
struct Nearest
{
    Lanes squaredDistance;
    Vectors<Lanes> direction;

    /// What is no number is never nearer.
    [[gnu::always_inline]] void Take(const Lanes& squared, const Vectors<Lanes>& between) noexcept
    {
        const auto isBetter = squared < squaredDistance;
        squaredDistance = isBetter ? squared : squaredDistance;
        direction = {
            isBetter ? between.x : direction.x, isBetter ? between.y : direction.y, isBetter ? between.z : direction.z};
    }
};

template <class Lanes>
[[gnu::always_inline]] inline Lanes ClampToEdge(const Lanes& place) noexcept
{
    return Min(Max(place, Lanes{}), Lanes{} + 1);
}

/// Starts where the lines of the edges are nearest, then moves to the nearest point of one edge after the other. The
/// start is worked out from the cross product, which stays exact when the edges are nearly parallel.
template <class Lanes>
[[gnu::always_inline]] inline void MeasureEdges(const LaneCorners<Lanes>& a, std::size_t i, const LaneCorners<Lanes>& b,
                                                std::size_t j, Nearest<Lanes>& nearest) noexcept
{
    const Vectors<Lanes> between = b.points[j] - a.points[i];
    const Vectors<Lanes> normal = CrossEach(a.edges[i], b.edges[j]);
    const Lanes square = DotEach(normal, normal);
    Lanes onA = DotEach(CrossEach(between, b.edges[j]), normal) / square;
    onA = square > Lanes{} ? ClampToEdge(onA) : Lanes{};
    const Lanes onB = ClampToEdge(Lanes(DotEach(onA * a.edges[i] - between, b.edges[j]) * b.inverseSquares[j]));
    onA = ClampToEdge(Lanes(DotEach(between + onB * b.edges[j], a.edges[i]) * a.inverseSquares[i]));
    const Vectors<Lanes> gap = between + onB * b.edges[j] - onA * a.edges[i];
    nearest.Take(DotEach(gap, gap), gap);
}

/// The corners of one triangle against the face of the other, and where its edges pass through.
/// @param sign 1 when the corners are those of the first triangle
template <class Lanes>
[[gnu::always_inline]] inline void MeasureFace(const LaneCorners<Lanes>& corners, const LaneCorners<Lanes>& face,
                                               double sign, Nearest<Lanes>& nearest) noexcept
{
    const Vectors<Lanes> normal = CrossEach(face.edges[0], face.edges[1]);
    const Lanes square = DotEach(normal, normal);
    // Flatter ones have a normal that is made of rounding errors.
    const auto hasFace =
        square > 1e-16 * (DotEach(face.edges[0], face.edges[0]) * DotEach(face.edges[1], face.edges[1]));
    const Lanes inverse = 1 / square;

    Lanes heights[3];
    Lanes insides[3][3]; ///< by corner: how far it is on the inner side of each edge
    for (std::size_t corner = 0; corner < 3; ++corner)
    {
        heights[corner] = DotEach(corners.points[corner] - face.points[0], normal);
        for (std::size_t edge = 0; edge < 3; ++edge)
            insides[corner][edge] =
                DotEach(corners.points[corner] - face.points[edge], CrossEach(normal, face.edges[edge]));
        const auto isAbove = (insides[corner][0] >= Lanes{}) & (insides[corner][1] >= Lanes{}) &
                             (insides[corner][2] >= Lanes{}) & hasFace;
        const Lanes squared = heights[corner] * heights[corner] * inverse;
        nearest.Take(isAbove ? squared : Lanes{} + 1e300, Lanes(-sign * heights[corner] * inverse) * normal);
    }
    for (std::size_t corner = 0; corner < 3; ++corner)
    {
        const std::size_t next = (corner + 1) % 3;
        const Lanes below = Abs(heights[corner]);
        const Lanes above = Abs(heights[next]);
        auto passes = (Min(heights[corner], heights[next]) <= Lanes{}) &
                      (Max(heights[corner], heights[next]) >= Lanes{}) & (below + above > Lanes{}) & hasFace;
        for (std::size_t edge = 0; edge < 3; ++edge)
            passes = passes & (above * insides[corner][edge] + below * insides[next][edge] >= Lanes{});
        nearest.squaredDistance = passes ? Lanes{} : nearest.squaredDistance;
    }
}

template <class Lanes>
[[gnu::always_inline]] inline void Measure(const TrianglePairs& pairs, TriangleGaps& gaps) noexcept
{
    for (std::size_t first = 0; first < TrianglePairs::Width; first += LaneCount<Lanes>)
    {
        const LaneCorners<Lanes> a(pairs.first, first);
        const LaneCorners<Lanes> b(pairs.second, first);
        Nearest<Lanes> nearest = {Lanes{} + 1e300, {}};
        for (std::size_t i = 0; i < 3; ++i)
            for (std::size_t j = 0; j < 3; ++j)
                MeasureEdges(a, i, b, j, nearest);
        MeasureFace(a, b, 1, nearest);
        MeasureFace(b, a, -1, nearest);
        Store(nearest.squaredDistance, &gaps.squaredDistance[first]);
        Store(nearest.direction.x, &gaps.direction[0][first]);
        Store(nearest.direction.y, &gaps.direction[1][first]);
        Store(nearest.direction.z, &gaps.direction[2][first]);
    }
}

void MeasurePlain(const TrianglePairs& pairs, TriangleGaps& gaps)
{
    Measure<TwoDoubles>(pairs, gaps);
}

[[gnu::target("avx2")]] void MeasureAvx2(const TrianglePairs& pairs, TriangleGaps& gaps)
{
    Measure<FourDoubles>(pairs, gaps);
}

}

MeasureTriangles GetPlainTriangleTest() noexcept
{
    return MeasurePlain;
}

MeasureTriangles GetTriangleTest() noexcept
{
    static const MeasureTriangles test = __builtin_cpu_supports("avx2") != 0 ? MeasureAvx2 : MeasurePlain;
    return test;
}

}
