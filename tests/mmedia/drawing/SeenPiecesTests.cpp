/*
 * Checks the order in which pieces of boxes are drawn from behind, so that what is nearer covers
 * what is farther. Each test adds pieces seen through one fixed view and looks at the sorted
 * indices, which count the pieces in the order of their adding. The tests go from parts that stand
 * on or in each other, through a bed whose mesh settles what its box leaves open, to a grid of
 * random boxes.
 */
#include <mmedia/drawing/SeenPieces.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <string>
#include <vector>

namespace
{

using namespace mmedia;
using Piece = SeenPieces::Piece;
using Box = SeenPieces::Box;

/// Looks obliquely from above: z is upwards, and the viewer stands at -y.
constexpr float Slant = 0.6F;
// Read by rows, it gives a point the picture height 0.8y + 0.6z and the depth -0.6y + 0.8z, where
// more is nearer to the viewer. So (0, 0, 10) comes to height 6 and depth 8, and (0, 10, 0) to
// height 8 and depth -6. x stays as it is.
const SeenPieces::Matrix FromAbove({1, 0, 0, 0, 0, 0.8F, Slant, 0, 0, -Slant, 0.8F, 0, 0, 0, 0, 1});

struct Part
{
    const char* name;
    Box box;
};

/// @returns the names of the pieces as they are drawn
std::string Sort(std::vector<Part> parts)
{
    std::string order;
    SeenPieces pieces;
    for (const Part& part : parts)
        for (const Piece piece : {Piece::Back, Piece::Front})
            pieces.Add(part.box, FromAbove, piece);
    // Part i was added as the pieces 2i and 2i + 1, so half an index finds the part, and an even
    // index is its back.
    for (const std::size_t piece : pieces.SortFromBehind())
        order += std::string(parts[piece / 2].name) + (piece % 2 == 0 ? "-back " : "-front ");
    return order;
}

TEST(SeenPieces, ComeAsTheyHideEachOther)
{
    const Part table{"table", {{-500, -500, -50}, {500, 500, 0}}};
    const Part part{"part", {{-50, -50, 0}, {50, 50, 40}}};
    const Part housing{"housing", {{-900, -900, -100}, {900, 900, 900}}};
    const Part vice{"vice", {{-80, -60, 0}, {80, 60, 10}}};
    const Part held{"held", {{-50, -50, 7}, {50, 50, 40}}};
    struct Case
    {
        const char* name;
        std::vector<Part> parts;
        const char* order;
    };
    // Sorting by the nearest corner would fail in the first case: the table reaches depth 300 at
    // (-500, -500, 0), the part just 62 at (-50, -50, 40), and yet the part must cover the table.
    // In the last one, the held part starts at 7 and the vice ends at 10, an overlap that must
    // still count as standing on it.
    const Case cases[] = {
        {"on a table whose corner is nearer", {part, table}, "table-back table-front part-back part-front "},
        {"in a housing", {housing, part}, "housing-back part-back part-front housing-front "},
        {"both", {part, housing, table}, "housing-back table-back table-front part-back part-front housing-front "},
        {"standing in another a little", {held, vice}, "vice-back vice-front held-back held-front "},
    };
    for (const Case& each : cases)
        EXPECT_EQ(Sort(each.parts), each.order) << each.name;
}

/// A part stands in a bed with a floor and a wall behind, which may have one before it, too.
TEST(SeenPieces, LieInWhatIsBeforeThem)
{
    const auto addPlate = [](MeshBuffers& buffers, const std::array<SeenPieces::Point, 4>& corners)
    {
        // The plates share one vertex list, so the indices of a later plate are shifted: the
        // second one gets 4, 5, 6 and 4, 6, 7.
        const auto first = static_cast<std::uint32_t>(buffers.vertices.size());
        for (const SeenPieces::Point& corner : corners)
            buffers.vertices.push_back({corner, {}});
        buffers.triangles.push_back({first, first + 1, first + 2});
        buffers.triangles.push_back({first, first + 2, first + 3});
    };
    for (const bool isClosed : {false, true})
    {
        MeshBuffers bed;
        addPlate(bed, {{{0, 0, 0}, {100, 0, 0}, {100, 100, 0}, {0, 100, 0}}});
        addPlate(bed, {{{0, 100, 0}, {100, 100, 0}, {100, 100, 100}, {0, 100, 100}}});
        if (isClosed)
            addPlate(bed, {{{0, 0, 0}, {100, 0, 0}, {100, 0, 100}, {0, 0, 100}}});
        // The wall in front doesn't change the extent of the bed, so the box alone can't tell the
        // two cases apart; the cells of the surface must. They are passed by address and have to
        // outlive the sorting.
        const SurfaceCells surface(bed);
        SeenPieces pieces;
        for (const Piece piece : {Piece::Back, Piece::Front})
            pieces.Add(surface.GetBox(), FromAbove, piece, &surface);
        pieces.Add({{40, 40, 0}, {60, 60, 20}}, FromAbove, Piece::All);
        EXPECT_EQ(pieces.SortFromBehind(),
                  isClosed ? (std::vector<std::size_t>{0, 2, 1}) : (std::vector<std::size_t>{0, 1, 2}));
    }
}

/// Boxes in a grid never touch, so the order along the three axes is right for all that overlap in the picture.
TEST(SeenPieces, AreInOrderWhateverTheirSizes)
{
    constexpr int count = 6;
    std::mt19937 random(7);
    std::uniform_real_distribution<float> size(0.01F, 0.99F);
    std::vector<Box> boxes;
    for (int x = 0; x < count; ++x)
        for (int y = 0; y < count; ++y)
            for (int z = 0; z < count; ++z)
            {
                const SeenPieces::Point corner{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
                boxes.push_back({corner, corner + SeenPieces::Point{size(random), size(random), size(random)}});
            }
    std::ranges::shuffle(boxes, random);
    SeenPieces pieces;
    for (const Box& box : boxes)
        pieces.Add(box, FromAbove, Piece::All);

    const std::vector<std::size_t> order = pieces.SortFromBehind();
    ASSERT_EQ(order.size(), boxes.size());
    for (std::size_t first = 0; first < order.size(); ++first)
        for (std::size_t next = first + 1; next < order.size(); ++next)
        {
            const Box& a = boxes[order[first]];
            const Box& b = boxes[order[next]];
            // The view leaves x alone, so boxes can cover each other in the picture just when
            // their x ranges overlap.
            const bool isInOneColumn = a.min.x < b.max.x && b.min.x < a.max.x;
            const bool hidesLater = a.min.y >= b.max.y || b.min.z >= a.max.z; // farther back or higher
            // If both conditions hold, one box is farther back and higher as well. Then it lies
            // wholly above the other in the picture, and either order is right.
            const bool hidesEarlier = b.min.y >= a.max.y || a.min.z >= b.max.z;
            EXPECT_FALSE(isInOneColumn && hidesEarlier && !hidesLater) << first << " " << next;
        }
}

} // namespace
