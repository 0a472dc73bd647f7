/*
 * Checks how meshes hold, share, join and weld their points and triangles. A copy shares memory
 * until someone changes it, whereas SetPointsAndTriangles makes two meshes work on the same lists,
 * so that a change through one is seen through the other. Merge unites coinciding points of sorted
 * meshes, Append keeps them apart, and SetWelded builds sorted, united points from loose
 * triangles. Refused calls are followed by a comparison with the earlier content where that
 * matters. GetVolume reveals lost or twisted triangles, and WeldSlowly is the plain counterpart
 * for welding.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/mesh/vxContainerMesh.h>

#include <cadcam/mesh/pointorder.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gmock/gmock.h>

#include <algorithm>
#include <limits>
#include <random>
#include <utility>

namespace
{

using Mesh = cadcam::vxTMesh<float>;
using Data = cadcam::vxContainerMeshDefines<float>;
using Point = Mesh::Point;
using testing::ElementsAre;
using tests::Cube;
using tests::LooseCube;
using tests::Triangle;

constexpr float Infinity = std::numeric_limits<float>::infinity();
constexpr float NotANumber = std::numeric_limits<float>::quiet_NaN();

const std::vector<Point>& PointsOf(const Mesh& mesh)
{
    return mesh.GetPoints();
}

// Takes the largest valid index first and then the refused one: RaisesIndex(7, 8) fits a request
// for point 8 among 8 points.
auto RaisesIndex(std::uint64_t largest, std::uint64_t given)
{
    using Exception = misc::vxIdxRangeException<std::uint64_t>;
    return testing::Throws<Exception>(testing::AllOf(testing::Property(&Exception::GetLargestIndex, largest),
                                                     testing::Property(&Exception::GetIndex, given)));
}

/// How much space the triangles enclose. Of a closed mesh only that is right which has all its triangles, each with its
/// own corners in the right order.
template <class T>
double GetVolume(const cadcam::vxContainerMesh<T>& mesh)
{
    double volume = 0;
    // Adds the signed volumes of the tetrahedra between the origin and each triangle. In a closed
    // mesh the parts outside cancel out, wherever it lies. Two corners exchanged turn the sign of
    // their share.
    for (std::size_t triangle = 0; triangle < mesh.GetNumberOfTriangles(); ++triangle)
        volume += double(Dot(mesh.GetTriangleVertex(triangle, 0),
                             Cross(mesh.GetTriangleVertex(triangle, 1), mesh.GetTriangleVertex(triangle, 2)))) /
                  6;
    return volume;
}

TEST(vxContainerMesh, IsIndependentOfItsCopies)
{
    Mesh mesh = Cube<float>();
    const Mesh copy = mesh;
    // Starts in inches to show that the assignment brings the units along.
    Mesh assigned(Mesh::Units::Inch);
    assigned = mesh;
    EXPECT_EQ(&PointsOf(copy), &PointsOf(mesh)) << "a copy that nobody changes needs no memory";

    mesh.SetPoint(0, {-1, 0, 0}, true);
    EXPECT_EQ(copy, Cube<float>());
    assigned.SetPoint(0, {-2, 0, 0}, true);
    EXPECT_EQ(copy, Cube<float>());
    EXPECT_EQ(PointsOf(mesh)[0], Point(-1, 0, 0));
    EXPECT_EQ(assigned.GetUnits(), Mesh::Units::Metric);
}

TEST(vxContainerMesh, ProtectsCopiesFromWhoKeepsAReference)
{
    Mesh mesh = Cube<float>();
    // Through this reference the points can change without the mesh noticing. A copy made from now
    // on can't share the list, or the write below would reach it.
    std::vector<Point>& points = mesh.EditPoints();
    const Mesh copy = mesh;
    points[0] = {-1, 0, 0};
    EXPECT_EQ(copy, Cube<float>());

    // The new points must go into the existing vector. Replacing it would leave the reference
    // pointing to a list that the mesh has given up.
    mesh.SetWelded(LooseCube<float>({5, 5, 5}));
    EXPECT_EQ(points[0], Point(5, 5, 5)) << "the reference stays good";
}

TEST(vxContainerMesh, WorksOnTheListsThatItIsGiven)
{
    Mesh first = Cube<float>();
    Mesh second(Mesh::Units::Metric);
    // From here on both meshes work on the same lists, unlike the copy below, which has to keep
    // the old content through all that follows.
    second.SetPointsAndTriangles(first.GetPointList(), first.GetTriangleList());
    const Mesh copy = second;
    const auto isSeen = [&](const char* change)
    {
        EXPECT_EQ(first, second) << change;
        // The boxes are compared after each change, so a box worked out earlier must not outlive a
        // change that came through the other mesh.
        EXPECT_EQ(first.GetBoundingBox(), second.GetBoundingBox()) << change;
    };

    // An assignment to itself must not give the mesh lists of its own, or the next change would no
    // longer reach the second.
    first = static_cast<const Mesh&>(first);
    first.SetPoint(0, {-1, 0, 0}, false);
    isSeen("a point of the first, also after an assignment to itself");
    second.SetPoint(0, {-2, 0, 0}, true);
    isSeen("a point of the second");
    second.Merge(Cube<float>({1, 0, 0}));
    isSeen("a merged mesh");
    second.Append(Cube<float>({7, 0, 0}));
    isSeen("an appended mesh");
    first.SetWelded(LooseCube<float>({3, 3, 3}));
    isSeen("new content");
    EXPECT_EQ(copy, Cube<float>());

    // Assigning ends the sharing for the second mesh: it takes the content of the copy, and the
    // first keeps its lists. Therefore clearing the first afterwards leaves the second alone.
    second = copy;
    EXPECT_EQ(first, Cube<float>({3, 3, 3})) << "an assignment must leave the shared lists to the others";
    first.Clear();
    EXPECT_EQ(second, copy);
}

TEST(vxContainerMesh, FillsEmptyListsForAllWhoWorkOnThem)
{
    for (const auto join : {&Mesh::Merge, &Mesh::Append})
    {
        // Joining to an empty mesh could be done by taking over the lists of the other one. That
        // would cut off the second mesh and the reference, which both look at the lists that are
        // here now.
        Mesh first(Mesh::Units::Metric);
        const std::vector<Point>& points = first.EditPoints();
        Mesh second(Mesh::Units::Metric);
        second.SetPointsAndTriangles(first.GetPointList(), first.GetTriangleList());
        (first.*join)(Cube<float>());
        EXPECT_EQ(second, first);
        EXPECT_EQ(points.size(), 8);
    }
}

TEST(vxContainerMesh, DiffersInOtherUnits)
{
    Mesh inches = Cube<float>();
    inches.SetUnits(Mesh::Units::Inch, true);
    EXPECT_NE(inches, Cube<float>()) << "the same numbers are another size";
}

TEST(vxContainerMesh, RefusesWorkOnceItsListsHaveMoved)
{
    Mesh mesh = Cube<float>();
    // The move takes the lists away, and work on the mesh raises an exception until an assignment
    // gives it lists again.
    const Mesh moved = std::move(mesh);
    EXPECT_THAT([&] { mesh.SetWelded(moved); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
    mesh = moved;
    EXPECT_EQ(mesh, Cube<float>());
}

TEST(vxContainerMesh, AddsOnlyTrianglesWithAnArea)
{
    struct Case
    {
        const char* name = "";
        Point p0;
        Point p1;
        Point p2;
        bool isAdded = false;
    };
    // The corner at (1e-6, 1e-6, 1e-6) is about 1.7e-6 from the first, yet no single coordinate
    // differs by more than the precision, and the triangle is left out. The tiny one has sides of
    // 2e-6 and stays. NaN is passed over silently, unlike the infinite values further down.
    const Case cases[] = {
        {"an ordinary one", {0, 0, 0}, {1, 0, 0}, {0, 1, 0}, true},
        {"a tiny one", {0, 0, 0}, {2e-6F, 0, 0}, {0, 2e-6F, 0}, true},
        {"corners within the precision", {0, 0, 0}, {1e-6F, 1e-6F, 1e-6F}, {0, 1, 0}, false},
        {"the last corner upon the first", {0, 0, 0}, {1, 0, 0}, {0, 0, 0}, false},
        {"corners on one line", {0, 0, 0}, {1, 1, 1}, {3, 3, 3}, false},
        {"one coordinate that is no number", {0, 0, NotANumber}, {1, 0, 0}, {0, 1, 0}, false},
    };
    for (const Case& some : cases)
    {
        Data data(1e-6F);
        data.AddTriangle(some.p0, some.p1, some.p2);
        EXPECT_EQ(data.GetNumberOfTriangles(), some.isAdded ? 1 : 0) << some.name;
        // A triangle that is left out must not leave points behind.
        EXPECT_EQ(data.GetPoints().size(), some.isAdded ? 3 : 0) << some.name;
    }

    Data data(1e-6F);
    // 3.1e38 still fits into a float, whose largest value is about 3.4e38, but is refused like
    // infinity.
    for (const float far : {Infinity, -Infinity, 3.1e38F, -3.1e38F})
        EXPECT_THAT(
            ([&] { data.AddTriangle({0, 0, 0}, {1, 0, 0}, {0, far, 0}); }),
            tests::Raises(cadcam::codes::InfiniteCoordinates, u"Operation failed because meshes have infinity points"));
    EXPECT_EQ(data, Data(1e-6F));
}

TEST(vxContainerMesh, AddsTrianglesWithPointsOfTheirOwn)
{
    Data data(1e-6F);
    data.AddTriangle({0, 0, 0}, {1, 0, 0}, {0, 1, 0});
    const Data before = data;
    for (int round = 0; round < 10; ++round) // from the list that has to grow
        data.AddTriangle(before.GetPoints()[0], data.GetPoints()[1], data.GetPoints()[2]);

    const Data& added = data;
    // One triangle before the loop and ten within it, with three points each and none shared, make
    // 33, so the last triangle has 30, 31 and 32.
    ASSERT_EQ(added.GetPoints().size(), 33);
    EXPECT_THAT(added.GetTriangles().back().points, ElementsAre(30, 31, 32));
    EXPECT_THAT(std::vector(added.GetPoints().end() - 3, added.GetPoints().end()),
                ElementsAre(Point(0, 0, 0), Point(1, 0, 0), Point(0, 1, 0)));
    EXPECT_EQ(added.GetTriangles().back().normal, Point(0, 0, 1));
    EXPECT_EQ(before.GetPoints().size(), 3);
}

TEST(vxContainerMesh, RefusesWhatIsNotThere)
{
    Mesh mesh = Cube<float>();
    EXPECT_THAT([&] { mesh.SetPoint(8, {}, true); }, RaisesIndex(7, 8));
    EXPECT_THAT([&] { (void)mesh.GetTriangleVertex(12, 0); }, RaisesIndex(11, 12));
    EXPECT_THAT([&] { (void)mesh.GetTriangleVertex(0, 3); }, RaisesIndex(2, 3));
    EXPECT_EQ(mesh, Cube<float>());
    // An empty mesh has no largest index; the exception then gives 0 for it.
    EXPECT_THAT([] { (void)Mesh(Mesh::Units::Metric).GetTriangleVertex(0, 0); }, RaisesIndex(0, 0));
}

TEST(vxContainerMesh, RefreshesAllNormalsAroundAPoint)
{
    // Five triangles about the first point, and one that doesn't touch it.
    Mesh mesh({{0, 0, 0}, {2, 0, 0}, {1, 2, 0}, {-1, 2, 0}, {-2, 0, 0}, {0, -2, 0}, {3, 3, 0}},
              {Triangle<float>(0, 1, 2),
               Triangle<float>(2, 3, 0),
               Triangle<float>(4, 0, 3),
               Triangle<float>(0, 4, 5),
               Triangle<float>(0, 5, 1),
               Triangle<float>(1, 6, 2)},
              Mesh::Units::Metric);
    // The moved point is the first, second or third corner, depending on the triangle, so a search
    // has to look at all three.
    mesh.SetPoint(0, {0, 0, 1}, true);

    // A copy of the list, because the full calculation below overwrites the normals.
    const std::vector<Mesh::Triangle> updated = mesh.GetTriangles();
    // The last triangle was made without a normal and doesn't touch the point, so it must still
    // have none.
    EXPECT_EQ(updated.back().normal, Point());
    // The edges from (0, 0, 1) are (2, 0, -1) and (1, 2, -1), and their cross product is (2, 1,
    // 4). It is not brought to length 1.
    EXPECT_EQ(updated.front().normal, Point(2, 1, 4));
    mesh.ComputeTriangleNormals();
    EXPECT_TRUE(std::equal(updated.begin(), updated.end() - 1, mesh.GetTriangles().begin()));
}

TEST(vxContainerMesh, MergesSortedMeshes)
{
    Mesh mesh = Cube<float>();
    mesh.Merge(Cube<float>({1, 0, 0}));
    EXPECT_EQ(mesh.GetNumberOfTriangles(), 24);
    // Eight points and eight more, less the four at x = 1 that both cubes have.
    EXPECT_EQ(PointsOf(mesh).size(), 12) << "the four corners between the cubes are there once";
    EXPECT_TRUE(std::ranges::is_sorted(
        PointsOf(mesh), [](const Point& a, const Point& b) { return cadcam::LessWithTolerance(a, b, 0.0F); }));
    // The two faces between the cubes remain, but face opposite ways and cancel out.
    EXPECT_DOUBLE_EQ(GetVolume(mesh), 2);

    Mesh near = Cube<float>();
    // The shift is below the precision, so each corner meets its counterpart.
    near.Merge(Cube<float>({5e-7F, 0, 0}));
    EXPECT_EQ(PointsOf(near), PointsOf(Cube<float>())) << "the places of the first mesh hold";

    Mesh misplaced = Cube<float>();
    misplaced.SetPoint(0, {NotANumber, 0, 0}, false);
    misplaced.Merge(Cube<float>({5, 0, 0}));
    // The triangles of the second mesh follow the 12 of the first, so number 12 is its first one.
    EXPECT_EQ(misplaced.GetTriangleVertex(12, 0), Point(5, 0, 0)) << "a point without a place takes none away";
}

TEST(vxContainerMesh, JoinsAlsoWithItself)
{
    Mesh merged = Cube<float>();
    // Source and target are the same object, so the source must not be read after it has been
    // overwritten. The points coincide with themselves and stay 8, while the triangles double, and
    // so does the volume.
    merged.Merge(merged);
    EXPECT_EQ(PointsOf(merged), PointsOf(Cube<float>()));
    EXPECT_DOUBLE_EQ(GetVolume(merged), 2);

    Mesh appended = Cube<float>();
    appended.Append(appended);
    EXPECT_EQ(PointsOf(appended).size(), 16);
    EXPECT_DOUBLE_EQ(GetVolume(appended), 2);

    // Another object with the same lists: comparing the addresses of the two meshes would not
    // reveal that the source grows while it is read. The 16 points must become 32.
    Mesh sharing(Mesh::Units::Metric);
    sharing.SetPointsAndTriangles(appended.GetPointList(), appended.GetTriangleList());
    appended.Append(sharing);
    EXPECT_EQ(PointsOf(sharing).size(), 32);
    EXPECT_DOUBLE_EQ(GetVolume(sharing), 4);
}

TEST(vxContainerMesh, JoinsNormalsOfCorners)
{
    auto triangle = Triangle<float>(0, 1, 2);
    // Indices into the list of corner normals, where -1 stands for a corner without one.
    triangle.normals = {-1, 0, 1};
    Mesh first({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}, {triangle}, Mesh::Units::Metric);
    first.EditNormals() = {{0, 0, 1}, {0, 1, 0}};
    Mesh second = first;
    second.EditNormals() = {{1, 0, 0}, {0, 0, -1}};

    for (const bool merge : {true, false})
    {
        Mesh joined(Mesh::Units::Metric);
        for (const Mesh& mesh : {first, second})
            merge ? joined.Merge(mesh) : joined.Append(mesh);

        const Mesh& result = joined;
        EXPECT_THAT(result.GetNormals(), ElementsAre(Point(0, 0, 1), Point(0, 1, 0), Point(1, 0, 0), Point(0, 0, -1)));
        EXPECT_THAT(result.GetTriangles().front().normals, ElementsAre(-1, 0, 1));
        // The second mesh's normals come after the first two, so 0 and 1 become 2 and 3. The -1
        // must not be shifted, or it would point to a normal of the first mesh.
        EXPECT_THAT(result.GetTriangles().back().normals, ElementsAre(-1, 2, 3));
        // The corners (0, 0, 0), (0, 1, 0), (1, 0, 0) run clockwise seen from above, so the normal
        // points down. Merge keeps the zero normals that the triangles came with.
        EXPECT_EQ(result.GetTriangles().front().normal, merge ? Point() : Point(0, 0, -1)) << "Append works them out";
        EXPECT_EQ(result.GetTriangles().back().normal, merge ? Point() : Point(0, 0, -1));
    }
}

TEST(vxContainerMesh, JoinsOnlyWhatIsMeasuredAlike)
{
    Mesh mesh = Cube<float>();
    Mesh inches = Cube<float>({1, 0, 0});
    inches.SetUnits(Mesh::Units::Inch, true);
    const Mesh coarse(cadcam::vxContainerMesh<float>(Mesh::Units::Metric, 3e-6F));

    const auto raisesUnits =
        tests::Raises(cadcam::codes::DifferentMeshUnits, u"Could not merge two meshes with different units type");
    const auto raisesPrecision =
        tests::Raises(cadcam::codes::DifferentMeshPrecision,
                      u"Could not merge two meshes with different point coordinates precision");
    EXPECT_THAT([&] { mesh.Merge(inches); }, raisesUnits);
    EXPECT_THAT([&] { mesh.Append(inches); }, raisesUnits);
    EXPECT_THAT([&] { mesh.Merge(coarse); }, raisesPrecision);
    EXPECT_THAT([&] { mesh.Append(coarse); }, raisesPrecision);
    // Four refusals, and nothing of the other meshes has got in.
    EXPECT_EQ(mesh, Cube<float>());
}

TEST(vxContainerMesh, WeldsLooseTriangles)
{
    Mesh mesh(Mesh::Units::Inch);
    mesh.SetWelded(LooseCube<float>());
    // Sorted by x, then y, then z, whatever the order in the loose triangles.
    EXPECT_THAT(PointsOf(mesh),
                ElementsAre(Point(0, 0, 0),
                            Point(0, 0, 1),
                            Point(0, 1, 0),
                            Point(0, 1, 1),
                            Point(1, 0, 0),
                            Point(1, 0, 1),
                            Point(1, 1, 0),
                            Point(1, 1, 1)));
    EXPECT_DOUBLE_EQ(GetVolume(mesh), 1);
    EXPECT_EQ(mesh.GetUnits(), Mesh::Units::Inch);

    Mesh twice = mesh;
    twice.Append(mesh);
    // The mesh is welded from its own content. Append made 16 points of the 8, and welding unites
    // them again but keeps all 24 triangles.
    twice.SetWelded(twice);
    EXPECT_EQ(PointsOf(twice), PointsOf(mesh));
    EXPECT_DOUBLE_EQ(GetVolume(twice), 2);

    mesh.SetWelded(Data(0.5F));
    EXPECT_EQ(mesh, Mesh(Mesh::Units::Inch)) << "without triangles the precision stays";
}

/// What SetWelded must give, step by step: sort all points, then unite each with the first of its run.
template <class T>
std::vector<cadcam::vxTPoint3d<T>> WeldSlowly(const std::vector<cadcam::vxTPoint3d<T>>& points, T precision)
{
    std::vector<cadcam::vxTPoint3d<T>> sorted = points;
    // The sort must be stable: among coinciding points the one given first stays in front, and it
    // is the one that unique keeps.
    std::ranges::stable_sort(sorted,
                             [&](const auto& a, const auto& b) { return cadcam::LessWithTolerance(a, b, precision); });
    const auto [first, last] =
        std::ranges::unique(sorted, [&](const auto& a, const auto& b) { return cadcam::DoCoincide(a, b, precision); });
    sorted.erase(first, last);
    return sorted;
}

template <class T>
void ExpectWeldedLikeSlowly()
{
    std::mt19937 random(1);
    const auto getCoordinate = [&, precision = Data::DefaultPrecision]
    {
        // Moves a coordinate by an eighth of the precision down, up or not at all. The cast to int
        // comes before the subtraction, which in unsigned numbers would turn 0 - 1 into a huge
        // value.
        const T trace = static_cast<T>(static_cast<int>(random() % 3) - 1) * T(precision) / 8;
        // Eight values a quarter apart give 512 places for 5000 points, about ten for each. A
        // group is a quarter of the precision wide at most and far from the next, so comparing
        // with a tolerance still gives a consistent order.
        return static_cast<T>(random() % 8) / 4 + trace;
    };
    cadcam::vxContainerMeshDefines<T> data(1e-6F);
    for (int count = 0; count < 5000; ++count)
        data.EditPoints().push_back({getCoordinate(), getCoordinate(), getCoordinate()});
    // Each triangle starts one point after the last, so corner c of triangle t is point t + c,
    // which the final check relies on. Also, no point is left unused.
    for (std::uint32_t point = 0; point + 2 < 5000; ++point)
        data.EditTriangles().push_back(Triangle<T>(point, point + 1, point + 2));

    cadcam::vxTMesh<T> mesh(Mesh::Units::Metric);
    mesh.SetWelded(data, 1e-6F);
    EXPECT_EQ(mesh.GetPoints(), WeldSlowly(data.GetPoints(), T(1e-6F)));
    // Triangles whose corners fall together are not dropped, so the numbers stay the same before
    // and after welding.
    for (std::size_t triangle = 0; triangle < data.GetNumberOfTriangles(); ++triangle)
        for (unsigned corner = 0; corner < 3; ++corner)
            ASSERT_TRUE(cadcam::DoCoincide(
                mesh.GetTriangleVertex(triangle, corner), data.GetPoints()[triangle + corner], 1e-6));
}

TEST(vxContainerMesh, WeldsPointsThatNearlyCoincide)
{
    ExpectWeldedLikeSlowly<float>();
    ExpectWeldedLikeSlowly<double>();
}

} // namespace
