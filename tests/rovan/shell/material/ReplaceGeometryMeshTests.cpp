/*
 * Checks that ReplaceGeometryMesh() gives a part its new mesh in any case, but notifies only if
 * the part is on the machine and its shape really changes.
 */
#include <rovan/shell/material/ReplaceGeometryMesh.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/shell/LoadedSimulation.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;

TEST(ReplaceGeometryMesh, TellsOfOtherShapesOnly)
{
    // Makes a new mesh on each call, so the second cube is another object of the same shape and
    // must not cause a notification.
    const auto cube = [] { return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>()); };
    const auto nothing = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Metric);
    LoadedSimulation simulation;
    const auto part = misc::DynamicPointerCast<rovan::mkdPolygonalGeometry>(NewObject("part", u"bed"));
    const auto replace = [&](const rovan::mkdPolygonalGeometry::Mesh& mesh)
    {
        ReplaceGeometryMesh(*part, mesh, simulation.processor, simulation.witness);
        // An equal mesh will do, so the part may keep the one it has.
        EXPECT_TRUE(part->GetMesh() == mesh || *part->GetMesh() == *mesh);
        return simulation.witness.Take();
    };
    EXPECT_EQ(replace(nothing), ""); // it isn't on the machine
    simulation.processor.AddObject(part, nullptr);
    EXPECT_EQ(replace(cube()), "shaped");
    EXPECT_EQ(replace(cube()), "");
    EXPECT_EQ(replace(nothing), "reshaped");
}

} // namespace
