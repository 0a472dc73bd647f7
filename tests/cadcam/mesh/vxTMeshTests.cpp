#include <cadcam/mesh/vxTMesh.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gmock/gmock.h>

#include <thread>
#include <utility>
#include <vector>

namespace
{

using Mesh = cadcam::vxTMesh<float>;
using Point = Mesh::Point;
using Box = cadcam::vx3dBoundingBox<float>;
using Matrix = cadcam::vxMatrix<float, 4, 4>;
using testing::ElementsAre;
using tests::Cube;
using tests::Triangle;

TEST(vxTMesh, EnclosesItsTriangles)
{
    Mesh mesh({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {5, 5, 5}}, {Triangle<float>(0, 1, 2)}, Mesh::Units::Metric);
    EXPECT_EQ(mesh.GetBoundingBox(), (Box{{0, 0, 0}, {1, 1, 0}}));
    EXPECT_FALSE(Mesh(Mesh::Units::Metric).GetBoundingBox().IsInitialized());

    const Box given{{-9, -9, -9}, {9, 9, 9}};
    mesh.SetBoundingBox(given);
    const Mesh copy = mesh;
    EXPECT_EQ(copy.GetBoundingBox(), given);
    mesh.EditTriangles().push_back(Triangle<float>(1, 2, 3));
    EXPECT_EQ(mesh.GetBoundingBox(), (Box{{0, 0, 0}, {5, 5, 5}}));
    mesh.SetUnits(Mesh::Units::Inch);
    EXPECT_FLOAT_EQ(mesh.GetBoundingBox().max.x, 5 / 25.4F);
    EXPECT_EQ(copy.GetBoundingBox(), given);
}

TEST(vxTMesh, EnclosesWhatIsWrittenThroughAKeptReference)
{
    Mesh mesh = Cube<float>();
    std::vector<Point>& points = mesh.EditPoints();
    EXPECT_EQ(mesh.GetBoundingBox().min.x, 0);
    points[0].x = -1;
    const Mesh copy = mesh;
    EXPECT_EQ(mesh.GetBoundingBox().min.x, -1);
    EXPECT_EQ(copy.GetBoundingBox().min.x, -1);
}

TEST(vxTMesh, IsTransformedWithItsNormals)
{
    Mesh mesh({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, {Triangle<float>(0, 1, 2)}, Mesh::Units::Metric);
    mesh.ComputeTriangleNormals();
    mesh.EditNormals() = {{1, 1, 0}};
    const Mesh before = mesh;
    const Mesh& moved = mesh;

    mesh.Transform(Matrix::CreateTranslation({1, 2, 3}));
    EXPECT_THAT(moved.GetPoints(), ElementsAre(Point(1, 2, 3), Point(2, 2, 3), Point(1, 3, 3)));
    EXPECT_EQ(moved.GetNormals(), before.GetNormals());
    EXPECT_EQ(moved.GetTriangles(), before.GetTriangles());
    EXPECT_EQ(mesh.GetBoundingBox().max, Point(2, 3, 3));

    mesh.Transform(Matrix({2, 0, 0, 0, 0, 4, 0, 0, 0, 0, 2, 0, 0, 0, 0, 1}));
    EXPECT_THAT(moved.GetPoints(), ElementsAre(Point(2, 8, 6), Point(4, 8, 6), Point(2, 12, 6)));
    EXPECT_THAT(moved.GetNormals(), ElementsAre(Point(0.5F, 0.25F, 0))) << "still upright on the surface";
    EXPECT_EQ(moved.GetTriangles().front().normal, Point(0, 0, 0.5F));

    mesh = before;
    EXPECT_THAT([&] { mesh.Transform(Matrix({1, 0, 0, 5, 0, 1, 0, 5, 0, 0, 0, 5, 0, 0, 0, 1})); },
                tests::Raises(misc::codes::SingularMatrix));
    EXPECT_EQ(mesh, before);
}

TEST(vxTMesh, GivesAFloatCopyOfADouble)
{
    auto triangle = Triangle<double>(0, 1, 2);
    triangle.normals = {0, -1, 0};
    triangle.normal = {1e-40, -1e-38, 1};
    cadcam::vxTMesh<double> source({{0, 0, 0}, {0.1, 0, 0}, {0, 0.1, 0}}, {triangle}, Mesh::Units::Inch);
    source.EditNormals() = {{0, 0, 0.1}};

    Mesh target = Cube<float>({7, 7, 7});
    source.CopyInto(target);
    EXPECT_EQ(target.GetUnits(), Mesh::Units::Inch);
    EXPECT_EQ(target.GetPrecision(), 1e-6F);
    EXPECT_EQ(target.GetBoundingBox(), (Box{{0, 0, 0}, {0.1F, 0.1F, 0}}));
    EXPECT_THAT(target.GetNormals(), ElementsAre(Point(0, 0, 0.1F)));
    EXPECT_EQ(target.GetTriangles().front(), (Mesh::Triangle{{0, 1, 2}, {0, -1, 0}, {0, 0, 1}}));
}

TEST(vxTMesh, IsCopiedAndChangedInManyThreads)
{
    const Mesh mesh = Cube<float>();
    const auto copyAndChange = [&mesh](float shift)
    {
        for (int round = 0; round < 500; ++round)
        {
            Mesh copy = mesh;
            Mesh second = copy;
            copy.Transform(Matrix::CreateTranslation({shift, 0, 0}));
            second.Merge(copy);
            EXPECT_EQ(copy.GetBoundingBox().min.x, shift);
            EXPECT_EQ(second.GetBoundingBox().max.x, shift + 1);
        }
    };
    std::vector<std::jthread> threads;
    for (const float shift : {1.0F, 2.0F, 3.0F, 4.0F})
        threads.emplace_back(copyAndChange, shift);
    threads.clear();
    EXPECT_EQ(mesh, Cube<float>());
}

} // namespace
