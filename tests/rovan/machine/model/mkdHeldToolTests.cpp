/*
 * Checks a place that holds a tool and shows its mesh, and the head of a wire EDM machine. SetTool
 * builds a mesh from the tool within a tolerance, or with its last argument true only stores the
 * tool. Exclude empties the mesh but keeps the tool, and the next tool that is shown ends the
 * exclusion. A version number rises with changes to what is shown, and parts of the tool have
 * appearances and visibility of their own.
 */
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdWireEDMHead.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <tests/rovan/machine/model/Objects.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using misc::vxColor;
using rovan::mkdHeldTool;

constexpr double Tolerance = 0.01;
const vxColor Red(1, 0, 0);
const vxColor Blue(0, 0, 1);

// Cutter, holder and arbor share one diameter, so the width of the whole mesh equals it whichever
// parts are in it. The units go to all three, as each has its own.
mkdHeldTool::Tool NewMill(double diameter, measures::vxMeasurable::Units units = Metric)
{
    return misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = diameter,
                         .fluteLength = 20,
                         .shoulderLength = 20,
                         .holder = cadcam::vxHolderDefinition(diameter, 10, units),
                         .arbor = cadcam::vxArborDefinition(diameter, 10, units),
                         .units = units});
}

mkdHeldTool::Tool NewWire(double length)
{
    return misc::MakeAutoPointer<cadcam::vxWireTool>(0.2, length, Metric, true);
}

mkdHeldTool::Mesh NewCube()
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>());
}

mmedia::vxAppearance Paint(const vxColor& color, float transparency = 0)
{
    mmedia::vxAppearance appearance;
    appearance.SetColor(color);
    appearance.SetSecondColor(color);
    appearance.SetTransparency(transparency);
    return appearance;
}

// The braces build the place directly in the caller's variable, so it need not be copied. It has a
// file name but no tool.
mkdHeldTool MakeEmptyPlace()
{
    return {u"T1", nullptr, Tolerance, u"tool.stl", {.cutting = Paint(Red)}, Metric, false};
}

float GetWidth(const mkdHeldTool& place)
{
    return place.GetMesh()->GetBoundingBox().GetSizeX();
}

TEST(mkdHeldTool, ShowsTheMountedToolUntilItIsExcluded)
{
    mkdHeldTool place = MakeEmptyPlace();
    // Without a tool the mesh is empty but not null, so GetMesh can be used straight away.
    EXPECT_EQ(place.GetMesh()->GetNumberOfTriangles(), 0);

    place.SetTool(NewMill(10), Tolerance, {{0, NewCube()}}, false);
    // A round tool may be off by the tolerance on both sides, hence twice its value.
    EXPECT_NEAR(GetWidth(place), 10, 2 * Tolerance);
    EXPECT_EQ(place.GetVersion(), 1);
    EXPECT_EQ(place.GetPartMeshes().size(), 1);

    place.SetUsePartMeshes(true);
    // Excluding counts as a change of what is shown and raises the version, while the file name
    // stays.
    place.Exclude();
    EXPECT_TRUE(place.IsExcluded());
    EXPECT_EQ(place.GetMesh()->GetNumberOfTriangles(), 0);
    EXPECT_EQ(place.GetGeometryFileName(), u"tool.stl");
    EXPECT_EQ(place.GetVersion(), 2);

    // The place's own part meshes are passed back in. They must have outlived Exclude and must not
    // be cleared before they are taken over. Setting a tool also switches the use of part meshes
    // off again.
    place.SetTool(NewMill(10), Tolerance, place.GetPartMeshes(), false);
    EXPECT_FALSE(place.IsExcluded());
    EXPECT_FALSE(place.GetUsePartMeshes());
    EXPECT_NEAR(GetWidth(place), 10, 2 * Tolerance);
    EXPECT_EQ(place.GetVersion(), 3);
    EXPECT_EQ(place.GetPartMeshes().size(), 1);
}

TEST(mkdHeldTool, OnlyStoresAToolThatNobodySees)
{
    mkdHeldTool place = MakeEmptyPlace();
    place.Exclude();
    const mkdHeldTool::Tool mill = NewMill(10);
    // With true, tool and tolerance are stored, but the part meshes are dropped, no mesh is built
    // and the place stays excluded. The version of 1 comes from Exclude alone.
    place.SetTool(mill, 0.5, {{0, NewCube()}}, true);
    EXPECT_EQ(place.GetTool(), mill);
    EXPECT_EQ(place.GetMeshTolerance(), 0.5);
    EXPECT_TRUE(place.IsExcluded());
    EXPECT_EQ(place.GetMesh()->GetNumberOfTriangles(), 0);
    EXPECT_TRUE(place.GetPartMeshes().empty());
    EXPECT_EQ(place.GetVersion(), 1);
}

TEST(mkdHeldTool, KeepsTheMeshOfAWireThatChangesItsLength)
{
    mkdHeldTool place = MakeEmptyPlace();
    place.SetTool(NewWire(10), Tolerance, {}, false);
    const mkdHeldTool::Mesh mesh = place.GetMesh();
    EXPECT_GT(mesh->GetNumberOfTriangles(), 0);
    // The two wires differ only in length, so the very same mesh object is kept. The part meshes
    // are still taken over and the version still rises.
    place.SetTool(NewWire(20), Tolerance, {{0, NewCube()}}, false);
    EXPECT_EQ(place.GetMesh(), mesh);
    EXPECT_EQ(place.GetPartMeshes().size(), 1);
    EXPECT_EQ(place.GetVersion(), 2);
}

TEST(mkdHeldTool, KeepsItsToolWhenTheNextOneHasNoMesh)
{
    mkdHeldTool place = MakeEmptyPlace();
    const mkdHeldTool::Tool mill = NewMill(10);
    place.SetTool(mill, Tolerance, {}, false);
    place.Exclude();
    // Neither no tool nor a tolerance of 0 gives a mesh. The call must fail before it changes
    // anything, so that the old tool and the exclusion both remain.
    EXPECT_THROW(place.SetTool(nullptr, Tolerance, {}, false), misc::vxException);
    EXPECT_THROW(place.SetTool(NewMill(5), 0, {}, false), misc::vxException);
    EXPECT_EQ(place.GetTool(), mill);
    EXPECT_TRUE(place.IsExcluded()); // a check that misses the tool would go unnoticed
    // With true the constructor needs a mesh at once and fails in the same way, while false lets a
    // place start empty.
    EXPECT_THROW(mkdHeldTool(u"T1", nullptr, Tolerance, u"", {}, Metric, true), misc::vxException);
}

TEST(mkdHeldTool, ShowsToolsOfOtherUnitsInTheirRealSize)
{
    const mkdHeldTool place(u"T1", NewMill(0.5, Inch), 0.001, u"", {}, Metric, true);
    EXPECT_EQ(place.GetMesh()->GetUnits(), Metric);
    // Half an inch is 12.7 mm: the mesh is converted to the units of the place and not merely
    // relabelled.
    EXPECT_NEAR(GetWidth(place), 12.7, 0.1);
}

TEST(mkdHeldTool, ShowsEachPartOnItsOwn)
{
    mkdHeldTool place(u"T1",
                      nullptr,
                      Tolerance,
                      u"",
                      {.cutting = Paint(Red), .nonCutting = Paint(Red), .arbor = Paint(Red), .holder = Paint(Red)},
                      Metric,
                      false);
    for (const auto part : mkdHeldTool::AllParts)
    {
        // GetPart gives access to the part itself, so all parts are now blue, half transparent and
        // hidden. Whatever differs below was changed for the arbor alone.
        place.GetPart(part).Set(Paint(Blue, 0.5f));
        place.GetPart(part).isVisible = false;
    }
    place.RestoreArborPartColor();
    place.SetArborPartVisible(true);
    // Restoring brings back the red but leaves the transparency of 0.5. The holder, which was not
    // restored, shows that parts do not share their state.
    EXPECT_EQ(place.GetArborPartAppearance(), Paint(Red, 0.5f));
    EXPECT_TRUE(place.IsArborPartVisible());
    EXPECT_EQ(place.GetHolderPartAppearance(), Paint(Blue, 0.5f));
    EXPECT_FALSE(place.IsHolderPartVisible());
    EXPECT_EQ(place.GetHolderPartInitialAppearance(), Paint(Red));
}

TEST(mkdHeldTool, ClonesItsToolAndItsLooks)
{
    mkdHeldTool place = MakeEmptyPlace();
    place.SetTool(NewMill(10), Tolerance, {{3, NewCube()}}, false);
    place.SetUsePartMeshes(true);
    place.SetCuttingPartAppearance(Paint(Blue));
    place.SetHolderPartVisible(false);

    const auto full = misc::DynamicPointerCast<mkdHeldTool>(place.Clone(false));
    // The tool is copied: another object with equal contents, so a change to one does not reach
    // the other.
    EXPECT_NE(full->GetTool(), place.GetTool());
    EXPECT_EQ(*full->GetTool(), *place.GetTool());
    EXPECT_EQ(*full->GetMesh(), *place.GetMesh());
    EXPECT_EQ(full->GetMeshTolerance(), Tolerance);
    EXPECT_TRUE(full->GetUsePartMeshes());
    EXPECT_FALSE(full->IsHolderPartVisible());
    EXPECT_EQ(full->GetCuttingPartAppearance(), Paint(Blue));
    EXPECT_EQ(full->GetCuttingPartInitialAppearance(), Paint(Red));
    // The part meshes are copied as well and keep their keys; emptying the clone's leaves the
    // original with its 12 triangles.
    full->GetPartMeshes().at(3)->Clear();
    EXPECT_EQ(place.GetPartMeshes().at(3)->GetNumberOfTriangles(), 12);

    // A light clone still copies the tool but leaves out what is only for display: mesh,
    // tolerance, part meshes and appearances. The holder, hidden in the original, is visible
    // again.
    const auto light = misc::DynamicPointerCast<mkdHeldTool>(place.Clone(true));
    EXPECT_NE(light->GetTool(), place.GetTool());
    EXPECT_EQ(*light->GetTool(), *place.GetTool());
    EXPECT_EQ(light->GetMesh()->GetNumberOfTriangles(), 0);
    EXPECT_EQ(light->GetMeshTolerance(), 0);
    EXPECT_TRUE(light->GetPartMeshes().empty());
    EXPECT_EQ(light->GetCuttingPartInitialAppearance(), mmedia::vxAppearance());
    EXPECT_TRUE(light->IsHolderPartVisible());
}

TEST(mkdWireEDMHead, KnowsTheOtherHeadAlsoAsALightClone)
{
    // The name of the other head links the two, so it must survive in the light clone, although
    // that drops the head's own mesh and file name.
    const rovan::mkdWireEDMHead head(u"upper", NewCube(), u"head.stl", u"lower", Metric);
    const auto clone = misc::DynamicPointerCast<rovan::mkdWireEDMHead>(head.Clone(true));
    EXPECT_EQ(clone->GetAssociatedHeadName(), u"lower");
    EXPECT_EQ(clone->GetGeometryFileName(), u"");
    EXPECT_TRUE(clone->GetMesh().IsNull());
}

} // namespace
