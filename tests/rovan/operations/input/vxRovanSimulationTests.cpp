/*
 * Checks how a simulation input compares, copies and moves. Inputs are equal when they hold the
 * same mesh objects in the same order, while the toolpath graphic counts by its contents. After a
 * move, the source has lost its stocks but still has its toolpath graphic.
 */
#include <rovan/operations/input/vxRovanSimulation.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using misc::MakeAutoPointer;
using Meshes = vxRovanSimulation::NamedMeshes;

Meshes MakeMeshes()
{
    // Each call makes new meshes, so a second MakeMeshes() has the same shapes and names and still
    // compares as different.
    const auto makeCube = [] { return MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>()); };
    return {{u"vice", makeCube()}, {u"clamp", makeCube()}};
}

TEST(vxRovanSimulation, ComparesMeshesByIdentityAndToolpathsByContents)
{
    EXPECT_EQ(vxRovanSimulation(), vxRovanSimulation());

    vxRovanSimulation simulation;
    simulation.SetFixtures(MakeMeshes());
    vxRovanSimulation copy = simulation;
    EXPECT_EQ(copy, simulation);
    // A default simulation already has a graphic, so setting an empty one is a change.
    copy.SetToolpathGraphic({});
    EXPECT_NE(copy, simulation);
    simulation.SetToolpathGraphic({});
    EXPECT_EQ(copy, simulation);

    copy.SetFixtures(MakeMeshes());
    EXPECT_NE(copy, simulation);
    Meshes swapped = simulation.GetFixtures();
    std::swap(swapped[0], swapped[1]);
    copy.SetFixtures(swapped);
    EXPECT_NE(copy, simulation);
}

TEST(vxRovanSimulation, KeepsItsToolpathWhenItIsMovedFrom)
{
    vxRovanSimulation simulation({vxRovanCADCAMInputOperation()}, MakeMeshes(), MakeMeshes(), {}, {});
    simulation.SetToolpathGraphic(vxRovanSimulation().GetToolpathGraphic());
    vxRovanSimulation& same = simulation;
    // The move onto itself must keep the operation and both stocks, which are counted below.
    simulation = std::move(same);
    const vxRovanSimulation target = std::move(simulation);
    EXPECT_EQ(target.GetOperations().size(), 1);
    EXPECT_EQ(target.GetStocks().size(), 2);
    EXPECT_TRUE(simulation.GetStocks().empty()); // NOLINT(bugprone-use-after-move)
    EXPECT_TRUE(target.GetToolpathGraphic());
    EXPECT_EQ(simulation.GetToolpathGraphic(), target.GetToolpathGraphic());
}

} // namespace
