/*
 * Builds meshes from a row of polylines in space, each the same profile turned a little further
 * about an axis, and checks that they enclose the expected volume. Turn makes such rows, and the
 * solids test feeds them to the factory for each axis, facing outwards and inside out. The last
 * test checks the texts raised for rows that can't be joined.
 */
#include <cadcam/solidmeshes/vxMeshFactory.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Solids.h>

#include <cmath>
#include <numbers>

namespace
{

using cadcam::RevolutionAxis;
using std::numbers::pi;
using vxMeshFactory::CreateMeshFromSilhouettes;
using PolyLine = cadcam::vx3dPolyLine<double>;

constexpr auto Metric = measures::vxMeasurable::Units::Metric;
constexpr std::uint32_t BothCaps = vxMeshFactory::StartCap | vxMeshFactory::EndCap;

/// @param profile radius and height of its points
std::vector<PolyLine> Turn(const std::vector<cadcam::vxTPoint2d<double>>& profile, RevolutionAxis axis)
{
    // The last copy stops one step short of the first, so the factory has to join them itself. A
    // polygon of 200 sides has about 0.016 percent less area than its circle, well within the 0.1
    // percent allowed below.
    constexpr int Steps = 200;
    std::vector<PolyLine> copies(Steps);
    for (int step = 0; step < Steps; ++step)
        for (const auto& [radius, height] : profile)
        {
            const double a = radius * std::cos(2 * pi * step / Steps);
            const double b = radius * std::sin(2 * pi * step / Steps);
            // About X and Z the copies advance counterclockwise seen from the tip of the axis,
            // about Y clockwise. The factory must make the triangles face outwards in both cases.
            copies[step].GetPoints().push_back(axis == RevolutionAxis::X   ? cadcam::vxTPoint3d<double>{height, a, b}
                                               : axis == RevolutionAxis::Y ? cadcam::vxTPoint3d<double>{a, height, b}
                                                                           : cadcam::vxTPoint3d<double>{a, b, height});
        }
    return copies;
}

TEST(CreateMeshFromSilhouettes, MakesClosedSolids)
{
    const struct
    {
        const char* name;
        std::vector<cadcam::vxTPoint2d<double>> profile;
        // Caps are needed where the profile ends away from the axis. One that starts and ends on
        // the axis, or returns to its start, encloses the body by itself.
        std::uint32_t caps;
        // The ring is a cylinder less its bore: (25 - 4) * 20 * pi = 420 * pi.
        double volume;
    } cases[] = {{"from the axis to the axis", {{0, 0}, {5, 0}, {5, 20}, {0, 20}}, vxMeshFactory::NoCaps, 500 * pi},
                 {"closed by discs", {{5, 0}, {5, 20}}, BothCaps, 500 * pi},
                 {"downwards", {{5, 20}, {5, 0}}, BothCaps, 500 * pi},
                 {"ring", {{2, 0}, {5, 0}, {5, 20}, {2, 20}, {2, 0}}, vxMeshFactory::NoCaps, 420 * pi},
                 {"ring, clockwise", {{2, 0}, {2, 20}, {5, 20}, {5, 0}, {2, 0}}, vxMeshFactory::NoCaps, 420 * pi}};
    for (const RevolutionAxis axis : {RevolutionAxis::X, RevolutionAxis::Y, RevolutionAxis::Z})
        for (const auto& [name, profile, caps, volume] : cases)
        {
            const std::vector<PolyLine> copies = Turn(profile, axis);
            const auto make = [&](bool isInsideOut)
            {
                return CreateMeshFromSilhouettes<double>(
                    copies, caps, Metric, {.axis = axis, .isInsideOut = isInsideOut});
            };
            EXPECT_TRUE(tests::IsSolid(make(false), volume, 1e-3 * volume)) << name;
            // The same body with its triangles reversed has the same volume with a minus sign.
            EXPECT_TRUE(tests::IsSolid(make(true), -volume, 1e-3 * volume)) << name;
        }
}

TEST(CreateMeshFromSilhouettes, RefusesCopiesThatDontMatch)
{
    const PolyLine line({{1, 0, 0}, {1, 0, 1}});
    // Only an empty first profile is reported as empty. An empty one further on is reported as
    // having another number of points than the rest.
    const std::pair<std::vector<PolyLine>, const char16_t*> cases[] = {
        {{line}, u"Profile list must contain at least two profiles!"},
        {{PolyLine(), line}, u"Profiles must not be empty!"},
        {{line, line, PolyLine()}, u"All profiles must contain the same number of points!"}};
    for (const auto& [copies, fault] : cases)
        EXPECT_THAT([&] { (void)CreateMeshFromSilhouettes<double>(copies, BothCaps, Metric); },
                    tests::Raises(0, misc::vxstring(u"vxMeshFactory::ValidateSilhouttes -> ") + fault));
}

} // namespace
