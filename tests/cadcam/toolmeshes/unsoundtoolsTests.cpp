/*
 * Builds tools of six kinds from pseudo-random dimensions and asks for the shaft mesh of each. A
 * seeded generator supplies mostly plausible sizes, with zeros, negatives, huge values, infinity
 * and NaN mixed in, and one roll function per kind turns those numbers into a tool. The test loop
 * passes the tool and a tolerance to the mesh creator, then checks that the mesh is closed and not
 * inside out. One generator serves the whole run, so adding, removing or reordering draws changes
 * the tools that come after.
 */
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/visittool.h>

#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <functional>
#include <limits>
#include <random>

// What hosts and damaged files may hand in: there is a mesh, or an exception that tells why not.

namespace
{

using namespace cadcam;
using Units = measures::vxMeasurable::Units;

// The seed is fixed, so the engine yields the same numbers in each run and a failing round can be
// reached again by its index. Every draw advances the shared engine, which is why the roll
// functions take this by reference; a copy would replay the same numbers.
class Dice
{
public:
    /// Mostly sizes of tools, at times what nobody should enter.
    double Length()
    {
        constexpr double Infinity = std::numeric_limits<double>::infinity();
        // Each entry is as likely as the others. Zero and -1 are plain bad input, 1e-3 and 1e5 are
        // extreme but finite, and 1e200 overflows to infinity once it is squared or narrowed to
        // float.
        static constexpr std::array odd = {0.0, -1.0, 1e-3, 1e5, 1e30, 1e200, Infinity, std::nan("")};
        if (Below(12) == 0)
            return odd[Below(odd.size())];
        // Whole sizes run from 1 to 40. Dividing by 7 gives sizes from about 0.14 to 5.7 that have
        // no exact binary form, so rounding gets exercised too.
        return static_cast<double>(Below(40) + 1) / (Below(2) == 0 ? 1 : 7);
    }
    // Usually a multiple of 5 from -90 to 90: a draw of 0 gives -90, 18 gives 0 and 36 gives 90.
    // One time in twelve a length stands in, which may itself be one of the odd values.
    double Angle() { return Below(12) == 0 ? Length() : static_cast<double>(Below(37)) * 5 - 90; }
    std::uint32_t Mode() { return Below(3); }
    vxTPoint2d<double> Point() { return {Length(), Length()}; }
    // Yields 0 to end - 1. The end must not be zero, as it is the divisor of the remainder.
    std::uint32_t Below(std::size_t end) { return static_cast<std::uint32_t>(m_random() % end); }

private:
    std::mt19937 m_random{7};
};

using Tool = misc::vxAutoPointer<vxTool>;

// Kept constant and plain, so that a refusal or a bad mesh comes from the rolled dimensions and
// not from the holder.
const vxHolderDefinition Holder(20, 10, Units::Metric);

Tool RollSpeedShape(Dice& dice)
{
    // A braced list is evaluated from left to right, so the draws go to the same dimensions in
    // every build. The second dimension stays 0 and is not rolled.
    const vxSpeedShapeTool::Dimensions dimensions = {
        dice.Length(), 0, dice.Length(), dice.Length(), dice.Angle(), dice.Angle(), dice.Length(), dice.Length()};
    return misc::MakeAutoPointer<vxSpeedShapeTool>(Holder, vxArborDefinition(Units::Metric), dimensions, Units::Metric);
}

Tool RollDiamond(Dice& dice)
{
    // Dividing by 4 keeps radius and thickness mostly at 10 or below, small beside length and
    // width. The absolute value folds the usual angles into 0 to 90, but infinity and NaN pass
    // through it unchanged.
    const vxOpticDiamondTool::Shape shape = {.radius = dice.Length() / 4,
                                             .includedAngle = std::abs(dice.Angle()),
                                             .clearanceType = dice.Mode(),
                                             .clearanceAngle = std::abs(dice.Angle()),
                                             .rakeAngle = dice.Angle(),
                                             .tiltMode = dice.Mode(),
                                             .length = dice.Length(),
                                             .width = dice.Length(),
                                             .thickness = dice.Length() / 4};
    return misc::MakeAutoPointer<vxOpticDiamondTool>(Holder, vxArborDefinition(Units::Metric), shape, Units::Metric);
}

Tool RollSaw(Dice& dice)
{
    // The two modes are drawn from 0 to 2 independently, so all nine pairs can come up.
    const vxChainSawTool::Blade blade = {
        dice.Length() / 4, dice.Mode(), dice.Mode(), dice.Length(), dice.Length(), dice.Length(), dice.Length()};
    return misc::MakeAutoPointer<vxChainSawTool>(SawBody{Holder, dice.Length(), Units::Metric}, blade);
}

std::vector<vxTPoint2d<double>> Scribble(Dice& dice)
{
    // Two to eight points in no order, so outlines may cross themselves, collapse to a line or
    // repeat a point.
    std::vector<vxTPoint2d<double>> points(dice.Below(7) + 2);
    std::ranges::generate(points, [&] { return dice.Point(); });
    // Three outlines in four are closed by repeating the first point; the rest stay open to see
    // how the solids deal with a gap.
    if (dice.Below(4) != 0)
        points.push_back(points.front());
    return points;
}

Tool RollDrawnTool(Dice& dice)
{
    const auto extrude = [&]
    {
        // Two unrelated outlines go into one profile, so they may overlap, nest or lie apart. The
        // height is rolled as well and can be zero or negative.
        return vxExtrudedSolidDefinition(
            {.elements = {vx2dContour<double>(Scribble(dice)), vx2dContour<double>(Scribble(dice))}},
            {0, 0, dice.Length()},
            Units::Metric);
    };
    return misc::MakeAutoPointer<vxGenericExtrudedTool>(
        vxCuttingPartDefinition(extrude()), vxHolderDefinition(extrude()), Units::Metric);
}

Tool RollInsert(Dice& dice)
{
    // The shank is a fixed, valid square of side 9, closed by its repeated first corner. Only the
    // insert's outline and the length beside the holder vary.
    const vx2dContour<double> square(vx2dPolyLine<double>({{0, 0}, {9, 0}, {9, 9}, {0, 9}, {0, 0}}));
    const vxContourTurningSolidDefinition shank(square, 8, HolderHand::Left, ShankType::Rectangular, Units::Metric);
    return misc::MakeAutoPointer<vxContourTurningTool>(InsertBody{vxHolderDefinition(shank), dice.Length()},
                                                       vx2dContour<double>(Scribble(dice)));
}

Tool RollTurnedPart(Dice& dice)
{
    const vxCuttingPartDefinition part(Scribble(dice), Units::Metric);
    return misc::MakeAutoPointer<vxGenericTool>(std::vector<PlacedToolPart>{{part, {}}}, Units::Metric);
}

void ExpectSound(const vxTMesh<float>& mesh)
{
    EXPECT_TRUE(tests::IsWatertight(mesh));
    const vx3dBoundingBox<float>& box = mesh.GetBoundingBox();
    // Volume is signed, and a mesh facing inwards has a negative one. Flat or tiny meshes may fall
    // slightly below zero through rounding, so the slack grows with the cube of the box diagonal:
    // a diagonal of 10 allows down to -0.001.
    EXPECT_GE(tests::GetVolume(mesh), -1e-6 * std::pow(GetLength(box.max - box.min), 3));
}

TEST(vxToolMeshCreator, SurvivesWhateverDimensionsTellIt)
{
    const std::pair<const char*, Tool (*)(Dice&)> kinds[] = {{"speed shape", RollSpeedShape},
                                                             {"diamond", RollDiamond},
                                                             {"saw", RollSaw},
                                                             {"drawn tool", RollDrawnTool},
                                                             {"insert", RollInsert},
                                                             {"turned part", RollTurnedPart}};
    Dice dice;
    for (const auto& [name, roll] : kinds)
    {
        int count = 0;
        for (int i = 0; i < 500; ++i)
        {
            SCOPED_TRACE(name + (" " + std::to_string(i)));
            // Two rounds in three use a sensible tolerance, so most failures are due to the shape;
            // the others roll the tolerance too, odd values included.
            const double tolerance = dice.Below(3) == 0 ? dice.Length() : 0.01;
            try
            {
                // The rolled tool is a temporary whose pointer ends with this statement, before
                // GetMesh runs, so the creator cannot count on that pointer to keep the tool
                // alive.
                const vxToolMeshCreator creator(*roll(dice), {.chordTolerance = tolerance});
                const vxTMesh<float> mesh = creator.GetMesh(ToolParts::Shaft);
                ExpectSound(mesh);
                count += mesh.GetTriangles().empty() ? 0 : 1;
            }
            catch (const misc::vxException&) // refuses the tool or its mesh
            {
            }
        }
        // Refusals and empty meshes are accepted one by one, but a kind that yields nothing else
        // in 500 rounds would make the checks above meaningless.
        EXPECT_GT(count, 0) << name;
    }
}

} // namespace
