/*
 * Meshes tools of known dimensions and compares the result with volumes and heights worked out by
 * hand. The cases cover single parts and the whole tool, holders and arbors made from outlines,
 * extrusions or ready meshes, surfaces facing inwards, and wires. Parts are stacked along z from
 * the cutting end upwards, so a part's lowest z shows whether the lengths below it were added up
 * correctly. Volumes of round parts need some slack because flat facets replace the curved
 * surface, while blocks can be checked almost exactly.
 */
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using namespace cadcam;
using measures::vxUnitsFactory;

// Fine enough for the volume checks: facets that cut 0.001 into a circle of radius 5 lose about
// 0.03 percent of its area, well within the 0.1 percent allowed below.
constexpr ToolMeshPrecision Fine{.chordTolerance = 0.001};

double GetCylinderVolume(double diameter, double height)
{
    return std::numbers::pi / 4 * diameter * diameter * height;
}

/// A cube with a corner at the origin.
vxExtrudedSolidDefinition MakeBlock(double size, const vxTPoint3d<double>& planeAxis)
{
    // The outline repeats its first corner to close the square. Its side also serves as the
    // extrusion length, so the solid is equally high whichever axis it is turned to.
    return {
        {.elements = {vx2dContour<double>(vx2dPolyLine<double>({{0, 0}, {size, 0}, {size, size}, {0, size}, {0, 0}}))},
         .planeAxis = planeAxis},
        {0, 0, size},
        vxUnitsFactory::Metric};
}

vxMeshSolidDefinition MakeBlockMesh(double size)
{
    // Gives the same cube as ready-made triangles, so that tests can use a holder that has no
    // outline to revolve.
    return vxMeshSolidDefinition(CreatePartMesh(MakeBlock(size, {0, 0, 1}), Fine));
}

TEST(vxToolMeshCreator, MeshesWhatPartsAreAskedFor)
{
    // The shoulder ends at 40 and the flutes at 20, which leaves 20 for the thicker shank of
    // diameter 12. Each part has its own diameter, so a mix-up of parts shows in the volume.
    const vxEndMill mill({.diameter = 10,
                          .fluteLength = 20,
                          .shoulderLength = 40,
                          .holder = vxHolderDefinition(50, 30, vxUnitsFactory::Metric),
                          .arbor = vxArborDefinition(14, 10, vxUnitsFactory::Metric),
                          .units = vxUnitsFactory::Metric,
                          .shoulder = vxShoulderDefinitionExtender(12, 20, vxUnitsFactory::Metric)});
    const vxToolMeshCreator creator(mill, Fine);
    const double cutting = GetCylinderVolume(10, 20);
    const double shank = GetCylinderVolume(12, 20);
    const double arbor = GetCylinderVolume(14, 10);
    const double holder = GetCylinderVolume(50, 30);
    struct Case
    {
        ToolParts::Mask parts;
        double volume;
    };
    // The last case expects the plain sum, about 64277, so parts may touch but must neither
    // overlap nor go missing.
    for (const Case& expected : {Case{ToolParts::CuttingPart, cutting},
                                 Case{ToolParts::NonCuttingPart, shank},
                                 Case{ToolParts::Arbor, arbor},
                                 Case{ToolParts::Holder, holder},
                                 Case{ToolParts::All, cutting + shank + arbor + holder}})
    {
        const vxTMesh<float> mesh = creator.GetMesh(expected.parts);
        // The slack is relative, since the holder has more than thirty times the volume of the
        // cutting part.
        EXPECT_TRUE(tests::IsSolid(mesh, expected.volume, expected.volume * 1e-3)) << expected.parts;
        // Mesh corners are floats, so the tool's own box is narrowed to float before the exact
        // comparison.
        EXPECT_EQ(vx3dBoundingBox<float>(mesh.GetBoundingBox()).min.z,
                  static_cast<float>(mill.GetBoundingBox(expected.parts).min.z))
            << expected.parts;
    }
}

TEST(vxToolMeshCreator, SetsAngularPartsOnTop)
{
    const vxEndMill mill({.diameter = 10,
                          .fluteLength = 20,
                          .shoulderLength = 40,
                          .holder = vxHolderDefinition(MakeBlockMesh(30)),
                          .arbor = vxArborDefinition(14, 10, vxUnitsFactory::Metric),
                          .units = vxUnitsFactory::Metric});
    const vxToolMeshCreator creator(mill, Fine);
    const vxTMesh<float> holder = creator.GetMesh(ToolParts::Holder);
    EXPECT_TRUE(tests::IsSolid(holder, 27000, 1e-3));
    // The holder starts at 50, which is 40 of shoulder plus 10 of arbor. It is only lifted: x and
    // y still run from 0 to 30, so the cube is not centred on the tool axis.
    EXPECT_EQ(holder.GetBoundingBox(), (vx3dBoundingBox<float>{{0, 0, 50}, {30, 30, 80}}));

    // Without a shoulder extender the full 40 has the cutting diameter of 10. The sum is about
    // 31681, and the slack of 10 covers the facets of the two cylinders.
    const double whole = GetCylinderVolume(10, 40) + GetCylinderVolume(14, 10) + 27000;
    EXPECT_TRUE(tests::IsSolid(creator.GetMesh(ToolParts::All), whole, 10));
    // A second request must give the same solid, which would fail if the first one had moved or
    // added to parts the creator keeps.
    EXPECT_TRUE(tests::IsSolid(creator.GetMesh(ToolParts::All), whole, 10)) << "asked again";
}

TEST(vxToolMeshCreator, SetsHoldersOnArborsWhateverWayThesePoint)
{
    const vxHolderDefinition holders[] = {vxHolderDefinition(50, 30, vxUnitsFactory::Metric),
                                          vxHolderDefinition(MakeBlockMesh(30))};
    // Turning the plane axis to plus or minus y lays the extrusion on its side, and the two signs
    // send it opposite ways. The arbor is a cube of 15, so its top is at 40 + 15 = 55 in both
    // cases, and revolved and meshed holders alike must start there.
    for (const double direction : {1, -1})
        for (const vxHolderDefinition& holder : holders)
        {
            const vxEndMill mill({.diameter = 10,
                                  .fluteLength = 20,
                                  .shoulderLength = 40,
                                  .holder = holder,
                                  .arbor = vxArborDefinition(MakeBlock(15, {0, direction, 0})),
                                  .units = vxUnitsFactory::Metric});
            EXPECT_EQ(vxToolMeshCreator(mill, Fine).GetMesh(ToolParts::Holder).GetBoundingBox().min.z, 55) << direction;
        }
}

TEST(vxToolMeshCreator, TurnsRevolvedSurfacesInsideOut)
{
    const vxToolMeshCreator creator(vxEndMill(), Fine);
    const vxTMesh<float> outwards = creator.GetMesh(ToolParts::All);
    const vxTMesh<float> inwards = creator.GetMesh(ToolParts::All, vxToolMeshCreator::Facing::Inwards);
    // Turning the facets round flips the sign of the volume and leaves its size, so the outward
    // mesh serves as the reference and the default mill's dimensions don't matter here.
    EXPECT_TRUE(tests::IsSolid(inwards, -tests::GetVolume(outwards), 1e-3));
}

TEST(vxToolMeshCreator, GivesWiresTheShapeOfMills)
{
    // Volume of a ball of radius 1, the radius of the wires below.
    const double ball = 4 * std::numbers::pi / 3;
    // With the flag set the wire is a plain cylinder of volume 31.4. Without it, half a ball
    // replaces the lowest 1 of the length, giving 2.1 + 28.3 = 30.4. The two differ by about 1, so
    // a slack of 0.1 still tells them apart.
    EXPECT_TRUE(tests::IsSolid(vxToolMeshCreator(vxWireTool(2, 10, vxUnitsFactory::Metric, true), Fine).GetMesh(15),
                               GetCylinderVolume(2, 10),
                               0.1));
    EXPECT_TRUE(tests::IsSolid(vxToolMeshCreator(vxWireTool(2, 10, vxUnitsFactory::Metric, false), Fine).GetMesh(15),
                               ball / 2 + GetCylinderVolume(2, 9),
                               0.1));
}

} // namespace
