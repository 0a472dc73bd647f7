/*
 * Joins several meshes into one target and checks the result, the reuse of a source as target, and
 * the refusals. MergeMeshes replaces what the target held before. Units and precision must agree
 * among the sources and with the target, and a refused call must leave the target as it was.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/mesh/welding.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using Mesh = cadcam::vxTMesh<double>;
using Meshes = std::vector<misc::vxAutoPointer<Mesh>>;

misc::vxAutoPointer<Mesh> NewCube(double x)
{
    return misc::MakeAutoPointer<Mesh>(tests::Cube<double>({x, 0, 0}));
}

TEST(MergeMeshes, UnitesARowOfMeshes)
{
    const Meshes row = {NewCube(2), NewCube(0), NewCube(1)};
    Mesh merged(Mesh::Units::Metric);
    cadcam::MergeMeshes(row, merged);
    // Three cubes of 12 triangles keep their inner faces. Their corners lie on four planes, x = 0
    // to 3, with four points on each, so 16 remain.
    EXPECT_EQ(merged.GetNumberOfTriangles(), 36);
    EXPECT_EQ(merged.GetPointList().Read().size(), 16);
    EXPECT_EQ(merged.GetBoundingBox().max.x, 3);

    cadcam::MergeMeshes(row, *row.front()); // the target may be one of them
    EXPECT_EQ(*row.front(), merged);
    cadcam::MergeMeshes({}, merged);
    EXPECT_EQ(merged, Mesh(Mesh::Units::Metric));
}

TEST(MergeMeshes, RefusesOtherUnitsAndPrecisions)
{
    const Meshes meshes = {NewCube(0), NewCube(1)};
    Mesh inches(Mesh::Units::Inch);
    EXPECT_THAT([&] { cadcam::MergeMeshes(meshes, inches); }, tests::Raises(cadcam::codes::DifferentMeshUnits));

    // Now the sources differ from each other, though the first agrees with the target.
    meshes[1]->SetUnits(Mesh::Units::Inch);
    Mesh target = tests::Cube<double>({7, 0, 0});
    EXPECT_THAT([&] { cadcam::MergeMeshes(meshes, target); }, tests::Raises(cadcam::codes::DifferentMeshUnits));
    *meshes[1] = Mesh(cadcam::vxContainerMesh<double>(Mesh::Units::Metric, 1e-6));
    EXPECT_THAT([&] { cadcam::MergeMeshes(meshes, target); }, tests::Raises(cadcam::codes::DifferentMeshPrecision));
    EXPECT_EQ(target, tests::Cube<double>({7, 0, 0}));
}

} // namespace
