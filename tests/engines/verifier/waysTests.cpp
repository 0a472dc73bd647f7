/*
 * Sends sixteen kinds of tool along random ways through a cube of stock and compares the outcome
 * with distances that Judge works out for the same tool and way. The first test cuts a
 * verifier::Stock directly and checks depths at a sample of its vertices; the second runs
 * vxRovanVerifier and checks only whether a contact of the holder is recorded. Both draw their
 * ways from a Dice with a fixed seed, so a run can be repeated, but one more throw anywhere
 * changes what follows it.
 */
#include "cuts.h"

#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/tools/revolved/visitrevolvedtool.h>

#include <gtest/gtest.h>

#include <random>

// Every kind of mill and drill on random ways in every direction, beside a calculation of where it has been.

namespace
{

using Tool = misc::vxAutoPointer<cadcam::vxRevolvedTool>;
using cadcam::ToolParts;
using verifier::Vector;

constexpr double WayCell = 0.5;
constexpr double WayTolerance = 0.02 * WayCell;

struct Mill
{
    const char* name;
    Tool tool;
};

/// With a holder of 30 mm soon above the flutes.
std::vector<Mill> MakeMills(double flutes)
{
    using namespace cadcam;
    const auto make = []<class Kind>(const Kind& tool) -> Tool { return misc::MakeAutoPointer<Kind>(tool); };
    // The last length comes from flutes and not from fluteLength, so the dovetail, slot and barrel
    // with their short flutes get the same value as the others: 34 for MakeMills(30), 12 for
    // MakeMills(8).
    const auto body = [&](double diameter, double fluteLength)
    { return MakeMillBody(diameter, fluteLength, flutes + 4); };
    const MillCorner sharp;
    const MillCorner round = {1, CornerRadiusType::Given};
    return {{"flat", make(vxEndMill(body(6, flutes)))},
            {"bull-nosed", make(vxBullMill(body(6, flutes), 1))},
            {"nearly a ball", make(vxBullMill(body(6, flutes), 2.9))},
            {"ball", make(vxSpherMill(body(6, flutes)))},
            {"taper", make(vxTaperMill(body(3, flutes), sharp, 8))},
            {"round taper", make(vxTaperMill(body(3, flutes), round, 8))},
            {"lollipop", make(vxLolMill(body(6, flutes), 3))},
            {"dovetail", make(vxDoveMill(body(8, 4), sharp, 20))},
            {"slot", make(vxSlotMill(body(8, 2), sharp))},
            {"chamfer", make(vxChamferMill(body(2, flutes), sharp, {45, 8}))},
            {"barrel", make(vxBarrelMill(body(8, 8), {7, 1, 30}))},
            {"lens", make(vxBarrelLensMill(body(6, flutes), {1, 8}))},
            {"convex tip", make(vxConvexTipMill(body(6, flutes), {1, 6, 1}))},
            {"hollow corner", make(vxRadMill(body(4, flutes), 2))},
            {"drill", make(vxDrill(body(6, flutes), 118))},
            {"countersink", make(vxCSink(body(6, flutes), sharp, 90))}};
}

class Dice
{
public:
    explicit Dice(unsigned seed) : m_random(seed) {}

    [[nodiscard]] double Between(double low, double high)
    {
        return std::uniform_real_distribution<double>(low, high)(m_random);
    }
    // True about once in count throws. The count must not be 0, since it divides.
    [[nodiscard]] bool IsOneOf(unsigned count) { return m_random() % count == 0; }

private:
    std::mt19937 m_random;
};

/// Level, sloped, steep or straight, down or up, with a tool that may lean or tilt.
std::array<vxRigidFrame, 2> MakeWay(Dice& dice, double lowest)
{
    const double direction = dice.Between(0, 6.28);
    // A quarter of the ways are level, a quarter of the rest go straight up, and the others slope
    // at random. The second throw happens only if the first fails, so the number of throws differs
    // from way to way.
    const double slope = dice.IsOneOf(4) ? 0 : dice.IsOneOf(4) ? 1.5707963 : dice.Between(0, 1.57);
    const double length = dice.Between(2, 40);
    const double lean = dice.IsOneOf(3) ? dice.Between(-0.5, 0.5) : 0;
    const double nextLean = dice.IsOneOf(4) ? dice.Between(-0.5, 0.5) : lean;
    const double x = dice.Between(0, 20);
    const double y = dice.Between(0, 20);
    const double z = dice.Between(lowest, 18);
    // Splits the length into a level part and a rise, so that the ends are length apart at any
    // slope: at slope 0 across is the whole length, at 1.5707963 almost nothing.
    const double across = length * std::cos(slope);
    std::array ends = {MakePose(x, y, z, lean),
                       MakePose(x + across * std::cos(direction),
                                y + across * std::sin(direction),
                                z + length * std::sin(slope),
                                nextLean)};
    // The slope is never below 0, so the second end is the higher one until here. The swap in two
    // of three cases makes more ways go down than up.
    if (!dice.IsOneOf(3))
        std::swap(ends[0], ends[1]);
    return ends;
}

TEST(Ways, TakeOffWhatTheToolPasses)
{
    constexpr int ways = 3;
    // The same dice choose the ways and the vertices to judge, so the way of a later tool depends
    // on how many vertices the earlier stocks had.
    Dice dice(3);
    for (const auto& [name, tool] : MakeMills(30))
        for (int i = 0; i < ways; ++i)
        {
            SCOPED_TRACE(testing::Message() << name << ", way " << i);
            const auto [from, to] = MakeWay(dice, -20);
            const auto bodies = cuts::MakeBodies(*tool, WayTolerance / 4);
            verifier::Stock stock = cuts::MakeStock(WayCell, 2);
            stock.Execute(cuts::MakeCuts({from, to}, bodies));

            const Judge judge(*tool);
            const double band = stock.GetField().GetBand();
            // A place that should be empty can't raise this while its vertex has a negative depth.
            // With a true depth of -0.3 and a vertex depth of 0.004 it counts as 0.004.
            double worst = 0;
            for (const cuts::Vertex& vertex : cuts::ReadVertices(stock))
            {
                // Judges about one in 100 vertices within the band and one in 2000 of the others.
                if (!dice.IsOneOf(std::abs(vertex.depth) < band ? 100 : 2000))
                    continue;
                // What remains lies in the cube and outside the sweep, so the smaller distance
                // counts: 3 deep in the cube but 0.2 from the sweep gives 0.2.
                const double depth =
                    std::min(cuts::GetDepthInCube(vertex.place), judge.GetSweptDistance(vertex.place, from, to));
                // Depths in the air may be less than the true ones: they tell no more than that there is none.
                worst = std::max(worst,
                                 depth > 0 ? std::abs(std::min(depth, band) - vertex.depth)
                                           : std::min<double>(-depth, vertex.depth));
            }
            EXPECT_LT(worst, WayTolerance);
        }
}

/// Whether the holder comes nearer than that to a place of the cube that the edge hasn't reached until then.
/// @param distance below 0: how deep the place must lie in the holder, and in what is left
bool MeetsHolder(const Judge& edge, const Judge& holder, const std::array<vxRigidFrame, 2>& way, double distance)
{
    // This gives 61 poses with both ends included; on a way 40 long they are about 0.67 apart.
    constexpr int steps = 60;
    std::vector<vxRigidFrame> poses;
    for (int i = 0; i <= steps; ++i)
        poses.push_back(Judge::Blend(way[0], way[1], double(i) / steps));
    bool meets = false;
    const auto look = [&](const verifier::Index& index)
    {
        const Vector place = {index[0] + 0.5, index[1] + 0.5, index[2] + 0.5};
        // With a distance of -0.5 the place must be at least 0.5 deep in the cube; with 1 it may
        // be up to 1 outside. After a hit the remaining places return at once.
        if (meets || cuts::GetDepthInCube(place) < -distance)
            return;
        // The edge must have stayed away in this pose and in all before it, hence the range up to
        // now + 1. Poses after it don't matter.
        for (std::size_t now = 0; now < poses.size() && !meets; ++now)
            if (holder.GetDistance(place, poses[now]) < distance)
                meets =
                    std::all_of(poses.begin(),
                                poses.begin() + static_cast<std::ptrdiff_t>(now) + 1,
                                [&](const vxRigidFrame& pose) { return edge.GetDistance(place, pose) > -distance; });
    };
    verifier::ForEachIndex({0, 0, 0}, {19, 19, 19}, look);
    return meets;
}

TEST(Ways, TellWhetherTheHolderTouches)
{
    constexpr int ways = 5;
    constexpr float doubtful = 1; // so far apart are the places that are looked at
    Dice dice(2);
    int touching = 0;
    int clear = 0;
    for (const auto& [name, tool] : MakeMills(8))
        for (int i = 0; i < ways; ++i)
        {
            SCOPED_TRACE(testing::Message() << name << ", way " << i);
            const std::array way = MakeWay(dice, 2);
            const std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
            verifier->SetPrecision(WayCell);
            verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cuts::MakeCube()), 0.01F);
            verifier->SetTools({{tool, 1}});
            verifier->Cut(way[0], way[1]);
            // One way may yield several records, so their bits are gathered before the holder's is
            // tested.
            std::uint32_t contacts = 0;
            for (const CutRecord& record : verifier->ExecuteCuts())
                contacts |= record.contacts;

            const Judge edge(*tool);
            const Judge holder(*tool, ToolParts::Holder);
            const bool hasTouched = (contacts & CutRecord::Holder) != 0;
            // A place 0.5 deep in both holder and stock demands a contact, and no place within 1
            // demands none. Ways between the two are not judged.
            if (MeetsHolder(edge, holder, way, -doubtful / 2))
            {
                ++touching;
                EXPECT_TRUE(hasTouched);
            }
            else if (!MeetsHolder(edge, holder, way, doubtful))
            {
                ++clear;
                EXPECT_FALSE(hasTouched);
            }
        }
    // Of the 16 * 5 = 80 ways enough must fall on either side, or the test could pass with hardly
    // any way judged.
    EXPECT_GT(touching, 10);
    EXPECT_GT(clear, 10);
}

} // namespace
