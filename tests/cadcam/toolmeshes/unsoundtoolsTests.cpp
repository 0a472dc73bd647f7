#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/visittool.h>

#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <functional>
#include <limits>
#include <map>
#include <random>

// What hosts and damaged files may hand in: there is a mesh, or an exception that tells why not.

namespace
{

using namespace cadcam;
using Units = measures::vxMeasurable::Units;

class Dice
{
public:
    /// Mostly sizes of tools, at times what nobody should enter.
    double Length()
    {
        constexpr double Infinity = std::numeric_limits<double>::infinity();
        static constexpr std::array odd = {0.0, -1.0, 1e-3, 1e5, 1e30, 1e200, Infinity, std::nan("")};
        if (Below(12) == 0)
            return odd[Below(odd.size())];
        return static_cast<double>(Below(40) + 1) / (Below(2) == 0 ? 1 : 7);
    }
    double Angle() { return Below(12) == 0 ? Length() : static_cast<double>(Below(37)) * 5 - 90; }
    std::uint32_t Mode() { return Below(3); }
    vxTPoint2d<double> Point() { return {Length(), Length()}; }
    std::uint32_t Below(std::size_t end) { return static_cast<std::uint32_t>(m_random() % end); }

private:
    std::mt19937 m_random{7};
};

vx2dContour<double> Scribble(Dice& dice)
{
    std::vector<vxTPoint2d<double>> points(dice.Below(7) + 2);
    std::ranges::generate(points, [&] { return dice.Point(); });
    vx2dContour<double> contour(points);
    if (dice.Below(4) != 0)
        contour.PushBack(vx2dLine<double>(points.back(), points.front()));
    return contour;
}

/// Bodies may touch each other along an edge.
bool IsWatertight(const vxTMesh<float>& mesh)
{
    std::map<std::pair<std::uint32_t, std::uint32_t>, int> edges;
    for (const auto& [points, normals, normal] : mesh.GetTriangles())
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto [start, end] = std::pair(points[i], points[(i + 1) % 3]);
            edges[std::minmax(start, end)] += start < end ? 1 : -1;
        }
    return std::ranges::all_of(edges, [](const auto& edge) { return edge.second == 0; });
}

TEST(vxToolMeshCreator, SurvivesWhateverDimensionsTellIt)
{
    Dice dice;
    const vxHolderDefinition holder(20, 10, Units::Metric);
    const vxArborDefinition arbor(Units::Metric);
    const auto extrude = [&]
    {
        return vxExtrudedSolidDefinition({.elements = {Scribble(dice), Scribble(dice)}}, {0, 0, dice.Length()},
                                         Units::Metric);
    };
    using Tool = misc::vxAutoPointer<vxTool>;
    const std::pair<const char*, std::function<Tool()>> kinds[] = {
        {"speed shape",
         [&]() -> Tool
         {
             return misc::MakeAutoPointer<vxSpeedShapeTool>(
                 holder, arbor,
                 vxSpeedShapeTool::Dimensions{dice.Length(), 0, dice.Length(), dice.Length(), dice.Angle(),
                                              dice.Angle(), dice.Length(), dice.Length()},
                 Units::Metric);
         }},
        {"diamond",
         [&]() -> Tool
         {
             return misc::MakeAutoPointer<vxOpticDiamondTool>(
                 holder, arbor,
                 vxOpticDiamondTool::Shape{dice.Length() / 4, std::abs(dice.Angle()), dice.Mode(),
                                           std::abs(dice.Angle()), dice.Angle(), dice.Mode(), dice.Length(),
                                           dice.Length(), dice.Length() / 4},
                 Units::Metric);
         }},
        {"saw",
         [&]() -> Tool
         {
             return misc::MakeAutoPointer<vxChainSawTool>(
                 SawBody{holder, dice.Length(), Units::Metric},
                 vxChainSawTool::Blade{dice.Length() / 4, dice.Mode(), dice.Mode(), dice.Length(), dice.Length(),
                                       dice.Length(), dice.Length()});
         }},
        {"drawn tool",
         [&]() -> Tool
         {
             return misc::MakeAutoPointer<vxGenericExtrudedTool>(vxCuttingPartDefinition(extrude()),
                                                                 vxHolderDefinition(extrude()), Units::Metric);
         }},
        {"own outline",
         [&]() -> Tool
         {
             const vx2dContour<double> square(vx2dPolyLine<double>({{0, 0}, {9, 0}, {9, 9}, {0, 9}, {0, 0}}));
             const vxContourTurningSolidDefinition shank(square, 8, HolderHand::Left, ShankType::Rectangular,
                                                         Units::Metric);
             return misc::MakeAutoPointer<vxContourTurningTool>(InsertBody{vxHolderDefinition(shank), dice.Length()},
                                                                Scribble(dice));
         }},
        {"turned scribble", [&]() -> Tool
         {
             std::vector<vxTPoint2d<double>> profile(dice.Below(7) + 2);
             std::ranges::generate(profile, [&] { return dice.Point(); });
             return misc::MakeAutoPointer<vxGenericTool>(
                 std::vector<PlacedToolPart>{{vxCuttingPartDefinition(profile, Units::Metric), {}}}, Units::Metric);
         }}};
    for (const auto& [name, make] : kinds)
    {
        SCOPED_TRACE(name);
        int count = 0;
        for (int i = 0; i < 500; ++i)
        {
            const double tolerance = dice.Below(3) == 0 ? dice.Length() : 0.01;
            try
            {
                const vxTMesh<float> mesh =
                    vxToolMeshCreator(*make(), {.chordTolerance = tolerance}).GetMesh(ToolParts::Shaft);
                EXPECT_TRUE(IsWatertight(mesh)) << i;
                EXPECT_GE(tests::GetVolume(mesh),
                          -1e-6 * std::pow(GetLength(mesh.GetBoundingBox().max - mesh.GetBoundingBox().min), 3))
                    << i;
                count += mesh.GetTriangles().empty() ? 0 : 1;
            }
            catch (const misc::vxException&) // the tool or its mesh is refused
            {
            }
        }
        EXPECT_GT(count, 0);
    }
}

} // namespace
