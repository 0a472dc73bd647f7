/*
 * Builds meshes from random prisms on a grid of 4 by 4 by 4 cells and checks Body::IsInside
 * against what the outlines say. MakeSolids picks the prisms, a Drawing turns them into triangles
 * and places them, and ExpectInside compares the body with the solids at fixed sample points.
 * Samples and corners go through the same Drawing::Place, so the expected answer can be worked out
 * on the plain grid. The solids have to be added to a drawing before its mesh is taken.
 */
#include "../Rounds.h"
#include "../shapes.h"

#include <engines/collision/core/Body.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

/// Solids on a grid that share walls, edges and corners, all in one mesh. What is inside is known from their outlines.
namespace
{

using collision::Vector;
using shapes::Mesh;
using shapes::Random;
using Point = std::array<int, 3>;

constexpr int GridSize = 4;

/// An outline in two directions, drawn along the third.
struct Prism
{
    std::vector<std::array<int, 2>> outline; ///< to the left round
    int low = 0;
    int high = 0;
    std::size_t axis = 0; ///< along which it is drawn

    // The other two directions follow the axis in cyclic order, which keeps an outline to the left
    // round when seen from the high end. For axis 1 the outline's first number becomes coordinate
    // 2 and its second coordinate 0. Corners past the end wrap round, so callers may pass i + 1 or
    // an offset start.
    [[nodiscard]] Point Place(std::size_t corner, int height) const
    {
        Point point{};
        point[axis] = height;
        point[(axis + 1) % 3] = outline[corner % outline.size()][0];
        point[(axis + 2) % 3] = outline[corner % outline.size()][1];
        return point;
    }

    [[nodiscard]] bool IsAround(const std::array<double, 3>& point) const
    {
        const double x = point[(axis + 1) % 3];
        const double y = point[(axis + 2) % 3];
        bool isInside = false;
        for (std::size_t i = 0; i < outline.size(); ++i)
        {
            const auto [x1, y1] = outline[i];
            const auto [x2, y2] = outline[(i + 1) % outline.size()];
            // Counts the edges that a ray towards greater x crosses; an odd number means inside.
            // The first condition also keeps level edges out, for which the division would be by
            // zero.
            if ((y1 > y) != (y2 > y) && x < x1 + (y - y1) * (x2 - x1) / (y2 - y1))
                isInside = !isInside;
        }
        return isInside && low < point[axis] && point[axis] < high;
    }
};

// The way the triangles of a whole solid face. Cavities are always drawn opposite to their body.
enum class Drawn
{
    Outwards,
    Inwards
};

struct Solid
{
    Prism body;
    std::vector<Prism> cavities;
    Drawn drawn = Drawn::Outwards;

    [[nodiscard]] bool IsAround(const std::array<double, 3>& point) const
    {
        return body.IsAround(point) &&
               std::ranges::none_of(cavities, [&](const Prism& cavity) { return cavity.IsAround(point); });
    }
};

Prism MakeBox(const Point& low, const Point& high)
{
    return {{{low[1], low[2]}, {high[1], low[2]}, {high[1], high[2]}, {low[1], high[2]}}, low[0], high[0], 0};
}

/// A box, a box without one of its corners, or half a box.
Prism MakePrism(Random& random)
{
    // Both ends can be drawn.
    const auto pick = [&](int low, int high)
    { return low + static_cast<int>(random() % static_cast<std::uint64_t>(high - low + 1)); };
    // Gives a range that is at least the given length, at most 3 long and within the grid. With a
    // shortest length of 2, low is 0 to 2, and a low of 2 leaves only 4 for the other end.
    const auto pickRange = [&](int shortest)
    {
        const int low = pick(0, GridSize - shortest);
        return std::array{low, pick(low + shortest, std::min(GridSize, low + 3))};
    };
    Prism prism;
    prism.axis = random() % 3;
    const auto kind = random() % 4;
    // A box that loses a corner needs a length of 2 in both directions, or there would be no grid
    // line between its sides for the inner corner.
    const auto [x1, x2] = pickRange(kind == 0 ? 2 : 1);
    auto [y1, y2] = pickRange(kind == 0 ? 2 : 1);
    const auto heights = pickRange(1);
    prism.low = heights[0];
    prism.high = heights[1];
    prism.outline = {{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}};
    if (kind == 0)
    {
        const int x = pick(x1 + 1, x2 - 1);
        const int y = pick(y1 + 1, y2 - 1);
        // The inner corner has to stay at index 3, as FindFanStart relies on it.
        prism.outline = {{x1, y1}, {x2, y1}, {x2, y}, {x, y}, {x, y2}, {x1, y2}};
    }
    else if (kind == 1 && x2 - x1 == y2 - y1)
        prism.outline.erase(prism.outline.begin() + pick(0, 3));
    return prism;
}

enum class Order
{
    BySolids,
    ByHeight,
    None
};

class Drawing
{
public:
    // Keeps a reference to the generator, which therefore has to outlive the drawing. Half of the
    // drawings stay unturned at the origin.
    Drawing(Random& random, bool isDividedAlike)
        : m_random(random),
          m_isDividedAlike(isDividedAlike),
          m_pose(random() % 2 == 0 ? collision::Pose() : shapes::GetRandomPose(random, 3, 20))
    {
    }

    // Stretches the grid so that cells are no cubes, then applies the pose. Both factors are above
    // 0, so triangles keep the way they face.
    [[nodiscard]] Vector Place(const std::array<double, 3>& point) const
    {
        return m_pose.Place({point[0], point[1] * 1.7, point[2] * 0.9});
    }

    void Add(const Solid& solid)
    {
        AddPrism(solid.body, solid.drawn, false);
        for (const Prism& cavity : solid.cavities)
            AddPrism(cavity, solid.drawn, true);
    }

    [[nodiscard]] Mesh GetMesh(Order order)
    {
        // Measured on the grid, before the pose, by the lowest corner. Sorting by it mixes the
        // triangles of solids that stand side by side.
        const auto getHeight = [](const Triangle& triangle)
        { return std::min({triangle[0][2], triangle[1][2], triangle[2][2]}); };
        if (order == Order::None)
            std::ranges::shuffle(m_triangles, m_random);
        else if (order == Order::ByHeight)
            std::ranges::stable_sort(m_triangles, {}, getHeight);
        Mesh mesh(measures::vxMeasurable::Units::Metric);
        for (const auto& triangle : m_triangles)
        {
            // Each triangle gets three points of its own, the second one 3, 4 and 5. Neighbours
            // are thus linked only by equal positions, which are exact because equal grid points
            // go through the same calculation.
            const auto count = static_cast<std::uint32_t>(mesh.GetPoints().size());
            for (const Point& corner : triangle)
                mesh.EditPoints().emplace_back(Place({1.0 * corner[0], 1.0 * corner[1], 1.0 * corner[2]}));
            mesh.EditTriangles().push_back(tests::Triangle<float>(count, count + 1, count + 2));
        }
        return mesh;
    }

private:
    using Triangle = std::array<Point, 3>;

    // Draws both ends as fans and each side as two triangles, so a box gives 2 + 2 + 8 = 12 and a
    // box without a corner 4 + 4 + 12 = 20.
    void AddPrism(const Prism& prism, Drawn drawn, bool isCavity)
    {
        std::vector<Triangle> triangles;
        const std::size_t count = prism.outline.size();
        const std::size_t start = FindFanStart(prism);
        for (std::size_t i = 1; i + 1 < count; ++i)
        {
            const auto place = [&](std::size_t corner, int height) { return prism.Place(start + corner, height); };
            triangles.push_back({place(0, prism.high), place(i, prism.high), place(i + 1, prism.high)});
            // The last two corners are exchanged against the upper end, since this end faces the
            // other way.
            triangles.push_back({place(0, prism.low), place(i + 1, prism.low), place(i, prism.low)});
        }
        for (std::size_t i = 0; i < count; ++i)
        {
            std::array<Point, 4> wall = {prism.Place(i, prism.low),
                                         prism.Place(i + 1, prism.low),
                                         prism.Place(i + 1, prism.high),
                                         prism.Place(i, prism.high)};
            // The wall is cut from its first corner to its third. Starting at the least corner
            // gives two solids with the same wall the same cut, although they go round it in
            // opposite directions. Otherwise chance picks the diagonal, and coinciding walls may
            // be cut differently.
            std::ranges::rotate(wall,
                                m_isDividedAlike ? std::ranges::min_element(wall) : wall.begin() + m_random() % 2);
            triangles.push_back({wall[0], wall[1], wall[2]});
            triangles.push_back({wall[0], wall[2], wall[3]});
        }
        for (Triangle triangle : triangles)
        {
            // A cavity in a solid drawn inwards would be turned twice, so it is left alone.
            if ((drawn == Drawn::Inwards) != isCavity)
                std::swap(triangle[0], triangle[1]);
            m_triangles.push_back(triangle);
        }
    }

    /// From the inner corner, if there is one, all others can be seen.
    std::size_t FindFanStart(const Prism& prism)
    {
        if (prism.outline.size() == 6)
            return 3;
        std::size_t start = 0;
        // Without a common division each later corner replaces the choice with a chance of one
        // half. Outlines that get here have no inner corner, so any start will do.
        for (std::size_t i = 1; i < prism.outline.size(); ++i)
            if (m_isDividedAlike ? prism.outline[i] < prism.outline[start] : m_random() % 2 == 0)
                start = i;
        return start;
    }

    Random& m_random;
    bool m_isDividedAlike;
    collision::Pose m_pose;
    std::vector<Triangle> m_triangles;
};

// Gives 40 points for each of the 64 cells, 2560 in all, and the same ones in each run. They keep
// 0.03 away from the walls and diagonals of their cell, where rounding could decide the answer.
std::vector<std::array<double, 3>> GetSamples()
{
    Random random(7);
    std::vector<std::array<double, 3>> samples;
    for (int cell = 0; cell < GridSize * GridSize * GridSize; ++cell)
        for (int i = 0; i < 40;)
        {
            std::array<double, 3> place{};
            for (double& coordinate : place)
                coordinate = shapes::GetRandom(random, 0.03, 0.97);
            const auto isOnDiagonal = [&](std::size_t a, std::size_t b)
            { return std::abs(place[a] - place[b]) < 0.03 || std::abs(place[a] + place[b] - 1) < 0.03; };
            if (isOnDiagonal(0, 1) || isOnDiagonal(1, 2) || isOnDiagonal(0, 2))
                continue;
            // Counts only accepted points, so the rejected ones are drawn again.
            ++i;
            // Cell 27, for example, is the one at 3, 2, 1.
            samples.push_back({place[0] + cell % GridSize,
                               place[1] + cell / GridSize % GridSize,
                               place[2] + cell / GridSize / GridSize});
        }
    return samples;
}

bool IsAround(const std::vector<Solid>& solids, const std::array<double, 3>& point)
{
    return std::ranges::any_of(solids, [&](const Solid& solid) { return solid.IsAround(point); });
}

/// They touch and face any way, or may have space in common and face outwards.
std::vector<Solid> MakeSolids(Random& random, const std::vector<std::array<double, 3>>& samples, bool mayOverlap)
{
    std::vector<Solid> solids;
    const auto count = 1 + random() % 12;
    const auto add = [&](Solid solid)
    {
        solid.drawn = mayOverlap ? Drawn::Outwards : static_cast<Drawn>(random() % 2);
        // Common space is found by a sample that lies in both. A cavity isn't part of its solid,
        // so a later prism may stand in it.
        const auto isInTheWay = [&](const auto& sample) { return solid.IsAround(sample) && IsAround(solids, sample); };
        if (mayOverlap || std::ranges::none_of(samples, isInTheWay))
            solids.push_back(std::move(solid));
    };
    if (random() % 4 == 0)
        add({MakeBox({0, 0, 0}, {4, 3, 4}), {MakeBox({1, 1, 1}, {random() % 2 == 0 ? 2 : 3, 2, 3})}});
    // The number of tries is limited because a full grid may have no room left for the wanted
    // count.
    for (int i = 0; i < 60 && solids.size() < count; ++i)
        add({MakePrism(random), {}});
    return solids;
}

void ExpectInside(Drawing& drawing, const std::vector<Solid>& solids, Order order,
                  const std::vector<std::array<double, 3>>& samples)
{
    for (const Solid& solid : solids)
        drawing.Add(solid);
    const collision::Body body(drawing.GetMesh(order));
    // A failed assertion only leaves this function, so the callers wrap it in
    // ASSERT_NO_FATAL_FAILURE to stop the test, too.
    ASSERT_FALSE(body.HasOpenPieces());
    for (const auto& sample : samples)
        ASSERT_EQ(body.IsInside(drawing.Place(sample)), IsAround(solids, sample))
            << sample[0] << ", " << sample[1] << ", " << sample[2];
}

TEST(AssembliesTests, TellInsideFromOutside)
{
    const tests::Rounds rounds(300);
    const std::vector<std::array<double, 3>> samples = GetSamples();
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        Random random(seed);
        const std::vector<Solid> solids = MakeSolids(random, samples, random() % 2 == 0);
        Drawing drawing(random, random() % 3 != 0);
        ASSERT_NO_FATAL_FAILURE(ExpectInside(drawing, solids, Order::BySolids, samples));
    }
}

/// Programs write triangles by height, by colour or as their memory holds them.
TEST(AssembliesTests, NeedNoOrderWhereAllSolidsFaceOutwards)
{
    const tests::Rounds rounds(300);
    const std::vector<std::array<double, 3>> samples = GetSamples();
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        Random random(seed);
        std::vector<Solid> solids = MakeSolids(random, samples, true);
        // Walls of a cavity face into it, which these orders aren't asked to cope with. If the
        // hollow box was the only solid, the mesh is empty and each sample has to be outside.
        std::erase_if(solids, [](const Solid& solid) { return !solid.cavities.empty(); });
        Drawing drawing(random, random() % 3 != 0);
        const Order order = random() % 4 == 0 ? Order::None : Order::ByHeight;
        ASSERT_NO_FATAL_FAILURE(ExpectInside(drawing, solids, order, samples));
    }
}

} // namespace
