/*
 * Walks down the tree of a solid's boxes, nearest first, to find the triangle closest to a chord.
 * Boxes are compared in single precision with some slack, so they only rule out what is surely too
 * far, and triangles are then measured in batches against the chord in double precision. The
 * distance in the caller's NearestTriangle is both the limit at the start and the best so far, and
 * each improvement cuts off more of the tree.
 */
#include <engines/verifier/core/solidsearch.h>

#include <engines/collision/core/Stack.h>
#include <engines/collision/core/boxtests.h>
#include <engines/collision/core/triangletests.h>

#include <algorithm>
#include <bit>
#include <cmath>

namespace verifier
{
namespace
{

using collision::BoxContent;
using collision::BoxNode;
using collision::TurnedBox;

TurnedBox::Vector ToFloats(const Vector& v) noexcept
{
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z), 0};
}

/// Around the chord, as seen from the middle of the tree.
TurnedBox GetBox(const Chord& chord, const Vector& centre) noexcept
{
    constexpr double tiny = 1e-12;
    const Vector way = chord.end - chord.start;
    const double length = GetLength(way);
    // A chord that is a point has no direction, so any will do, and nothing is divided by 0.
    const Vector along = length > tiny ? 1 / length * way : Vector{1, 0, 0};
    // The axis crossed with is never close to the chord's direction, so the product is at least
    // about 0.7 long and can be scaled safely.
    Vector across = Cross(along, std::abs(along.x) < 0.7 ? Vector{1, 0, 0} : Vector{0, 1, 0});
    across = 1 / GetLength(across) * across;

    TurnedBox box;
    // The centre is taken away in double precision, before rounding, so that a solid far from the
    // origin loses no accuracy.
    box.centre = ToFloats(0.5 * (chord.start + chord.end) - centre);
    box.axes = {ToFloats(along), ToFloats(across), ToFloats(Cross(along, across))};
    box.halfSize = {static_cast<float>(length / 2), 0, 0};
    box.radius = box.halfSize[0];
    return box;
}

// Rounding errors grow with the numbers they arise from, so the slack grows with the sizes of tree
// and box and with the distance between them.
float GetSlack(const TurnedBox& box, const collision::Tree& tree) noexcept
{
    const double away = std::hypot(box.centre[0], box.centre[1], box.centre[2]);
    return static_cast<float>(collision::BoxRounding * (2 * tree.GetRadius() + 2 * double{box.radius} + away));
}

/// Gathers triangles until there are enough to measure them side by side.
class TriangleBatch
{
public:
    explicit TriangleBatch(const Chord& chord) noexcept : m_chord(chord) {}

    /// @param onMeasured (squared distance, direction)
    void Add(const collision::Triangle& triangle, const auto& onMeasured)
    {
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            // The chord is passed as a triangle without area: start, end, end.
            Set(m_pairs.first[corner], corner == 0 ? m_chord.start : m_chord.end);
            Set(m_pairs.second[corner], Vector(triangle[corner]));
        }
        if (++m_count == collision::TrianglePairs::Width)
            Measure(onMeasured);
    }

    // Has to be called once more after the last Add, for a batch that isn't full. Rows past the
    // count hold leftovers, whose results are not read.
    void Measure(const auto& onMeasured)
    {
        if (m_count == 0)
            return;
        collision::TriangleGaps gaps{};
        m_measure(m_pairs, gaps);
        for (std::size_t i = 0; i < m_count; ++i)
            onMeasured(gaps.squaredDistance[i],
                       Vector{gaps.direction[0][i], gaps.direction[1][i], gaps.direction[2][i]});
        m_count = 0;
    }

private:
    void Set(std::array<collision::TrianglePairs::Row, 3>& rows, const Vector& point) noexcept
    {
        rows[0][m_count] = point.x;
        rows[1][m_count] = point.y;
        rows[2][m_count] = point.z;
    }

    const Chord& m_chord;
    collision::MeasureTriangles m_measure = collision::GetTriangleTest();
    collision::TrianglePairs m_pairs{};
    std::size_t m_count = 0;
};

} // namespace

bool SearchNearest(const collision::Tree& tree, const Chord& chord, NearestTriangle& nearest)
{
    if (tree.IsEmpty())
        return false;
    const TurnedBox box = GetBox(chord, tree.GetCentre());
    const float slack = GetSlack(box, tree);
    const double limit = nearest.distance;
    const collision::BoxTests::FindNear findNear = collision::GetBoxTests().findNear;
    // Rounding to float can take about 6e-8 of the value away. The addition is greater, so a box
    // just within the limit isn't lost.
    const auto getLimit = [&] { return static_cast<float>(nearest.distance * (1 + 1e-6)); };
    TriangleBatch batch(chord);
    const auto compare = [&](double squared, const Vector& direction)
    {
        const double distance = std::sqrt(squared);
        if (distance < nearest.distance)
            nearest = {distance, direction};
    };

    struct Waiting
    {
        BoxContent content;
        float squaredGap;
    };
    // Going depth first, each level leaves fewer than Width entries waiting, so this is enough for
    // the deepest tree.
    collision::Stack<Waiting, collision::GreatestTreeDepth * BoxNode::Width> waiting;
    waiting.Push({BoxContent::OfNode(0), 0});
    while (!waiting.IsEmpty())
    {
        const auto [content, squaredGap] = waiting.Pop();
        // The limit may have shrunk since this was pushed: a squared gap of 9 passes while the
        // nearest is 5 away, but not once it is 2.
        if (squaredGap > getLimit() * getLimit())
            continue;
        if (content.IsTriangle())
        {
            // The distance shrinks only when a batch is measured. Until then more boxes than
            // needed are opened, but none is missed.
            batch.Add(tree.GetTriangles()[content.GetIndex()], compare);
            continue;
        }
        const BoxNode& node = tree.GetNodes()[content.GetIndex()];
        collision::BoxDistances distances;
        std::array<Waiting, BoxNode::Width> found{};
        std::size_t count = 0;
        for (unsigned near = findNear(node, box, slack, getLimit(), distances); near != 0; near &= near - 1)
        {
            const auto lane = static_cast<std::size_t>(std::countr_zero(near));
            const Waiting next = {node.contents[lane], distances.squaredGaps[lane]};
            std::size_t place = count++;
            // Sorted by falling gap as they come: 4, 1, 9 end as 9, 4, 1, and the stack gives back
            // the 1 first.
            for (; place > 0 && found[place - 1].squaredGap < next.squaredGap; --place)
                found[place] = found[place - 1];
            found[place] = next;
        }
        for (std::size_t i = 0; i < count; ++i)
            waiting.Push(found[i]); // so that the nearest comes next
    }
    batch.Measure(compare);
    return nearest.distance < limit;
}

}
