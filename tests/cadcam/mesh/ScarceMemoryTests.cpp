/*
 * Runs changes of a mesh while memory is short and checks that each either succeeds or leaves the
 * mesh untouched. ExpectAllOrNothing repeats a change on a fresh copy, with an allowance that
 * grows by one each round, until the change gets through. Thus the failure moves through the steps
 * of the change, and after each one the mesh, its units and its bounding box are compared with the
 * original.
 */
#include <cadcam/mesh/welding.h>

#include <tests/support/Meshes.h>
#include <tests/support/ScarceMemory.h>

#include <gtest/gtest.h>

#include <functional>

namespace
{

using Mesh = cadcam::vxTMesh<double>;
using tests::Cube;

/// Lets the change fail at every place where it asks for memory, and then succeed.
void ExpectAllOrNothing(const char* name, const std::function<void(Mesh&)>& change)
{
    const Mesh before = Cube<double>();
    for (int count = 0;; ++count)
    {
        Mesh mesh = before;
        (void)mesh.GetBoundingBox();
        try
        {
            // This must live inside the try block: it is gone before the handler runs, so the
            // comparisons there have memory again.
            const tests::ScarceMemory scarce(count);
            change(mesh);
        }
        catch (const std::bad_alloc&)
        {
            ASSERT_TRUE(mesh == before && mesh.GetUnits() == before.GetUnits()) << name << " after " << count;
            ASSERT_EQ(mesh.GetBoundingBox(), before.GetBoundingBox()) << name;
            continue;
        }
        // A change that succeeds with an allowance of 0 has asked for nothing, and then no failure
        // was tried.
        EXPECT_GT(count, 0) << name;
        return;
    }
}

TEST(ScarceMemory, LeavesAMeshAsItWas)
{
    const Mesh other = Cube<double>({1, 0, 0});
    // Differs from the target in units as well as points, so that an assignment done by half would
    // show.
    Mesh inches = other;
    inches.SetUnits(Mesh::Units::Inch);
    const auto loose = tests::LooseCube<double>({1, 0, 0});
    const std::vector<misc::vxAutoPointer<Mesh>> meshes = {misc::MakeAutoPointer<Mesh>(other),
                                                           misc::MakeAutoPointer<Mesh>(other)};

    ExpectAllOrNothing("assign", [&](Mesh& mesh) { mesh = inches; });
    ExpectAllOrNothing("merge", [&](Mesh& mesh) { mesh.Merge(other); });
    ExpectAllOrNothing("append", [&](Mesh& mesh) { mesh.Append(other); });
    ExpectAllOrNothing("weld", [&](Mesh& mesh) { mesh.SetWelded(loose); });
    ExpectAllOrNothing("merge many", [&](Mesh& mesh) { cadcam::MergeMeshes(meshes, mesh); });
    ExpectAllOrNothing("add a triangle", [](Mesh& mesh) { mesh.AddTriangle({0, 0, 0}, {1, 0, 0}, {0, 1, 0}); });
    ExpectAllOrNothing("move a point", [](Mesh& mesh) { mesh.SetPoint(0, {-1, 0, 0}, true); });
    ExpectAllOrNothing("change units", [](Mesh& mesh) { mesh.SetUnits(Mesh::Units::Inch); });
    ExpectAllOrNothing(
        "transform", [](Mesh& mesh) { mesh.Transform(cadcam::vxMatrix<double, 4, 4>::CreateTranslation({1, 0, 0})); });
}

} // namespace
