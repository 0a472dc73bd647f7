/*
 * Turns single solid definitions into meshes with CreatePartMesh and compares them with values
 * worked out by hand. Wires go through a table of lengths and ends, a ready mesh has to come back
 * unchanged, and two turning holders have to raise their own error codes. The tests share nothing
 * but the precision Fine.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/solids/vxRevolvedSolidDefinition.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/solids/vxWireSolidDefinition.h>
#include <cadcam/toolmeshes/partmesh.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>
#include <tests/support/Solids.h>

#include <numbers>

namespace
{

using namespace cadcam;
using measures::vxUnitsFactory;
using Box = vx3dBoundingBox<double>;

constexpr ToolMeshPrecision Fine{.chordTolerance = 0.001};

TEST(CreatePartMesh, MakesWiresLongRoundOrFlat)
{
    using std::numbers::pi;
    // The endless wire ignores its length of 10: radius 1 from -10000 to 10000 gives 20000 pi.
    // With a ball, a half ball of 2/3 pi replaces a cylinder of pi, which takes 1/3 pi off 10 pi.
    // At radius 15 a ball has no room in a length of 10, so the end stays flat: 225 * 10 pi.
    const struct
    {
        const char* name;
        vxWireSolidDefinition wire;
        double volume;
        double bottom;
        double top;
    } cases[] = {
        {"endless", {2, 10, vxUnitsFactory::Metric, true}, 20000 * pi, -10000, 10000},
        {"with a ball", {2, 10, vxUnitsFactory::Metric, false}, (10 - 1.0 / 3) * pi, 0, 10},
        {"only a ball", {2, 1, vxUnitsFactory::Metric, false}, 2 * pi / 3, 0, 1},
        {"too short for a ball", {30, 10, vxUnitsFactory::Metric, false}, 2250 * pi, 0, 10},
    };
    for (const auto& [name, wire, volume, bottom, top] : cases)
    {
        const vxTMesh<double> mesh = CreatePartMesh(wire, Fine);
        EXPECT_TRUE(tests::IsSolid(mesh, volume, 2e-3 * volume)) << name;
        EXPECT_NEAR(mesh.GetBoundingBox().min.z, bottom, 1e-9) << name;
        EXPECT_NEAR(mesh.GetBoundingBox().max.z, top, 1e-9) << name;
    }
}

TEST(CreatePartMesh, TakesMeshesAsTheyAre)
{
    const vxTMesh<double> cube = tests::Cube<double>({1, 2, 3});
    // The inset of 0.1 must not touch a ready mesh, or the cubes would differ.
    EXPECT_EQ(CreatePartMesh(vxMeshSolidDefinition(cube), {.inset = 0.1}), cube);
    EXPECT_FALSE(IsPartApproximated(vxMeshSolidDefinition(cube)));
    EXPECT_TRUE(IsPartApproximated(vxRevolvedSolidDefinition(vxUnitsFactory::Metric)));
}

TEST(CreatePartMesh, RefusesTurningHoldersThatAreNotDrawnYet)
{
    EXPECT_THAT([] { (void)CreatePartMesh(vxTurningSolidDefinition(vxUnitsFactory::Metric), Fine); },
                tests::Raises<vxcadcamException>(codes::UnhandledTurningSolid));
    EXPECT_THAT([] { (void)CreatePartMesh(vxContourTurningSolidDefinition(vxUnitsFactory::Metric), Fine); },
                tests::Raises<vxcadcamException>(codes::UnhandledContourTurningSolid));
}

} // namespace
