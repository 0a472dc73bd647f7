/*
 * Checks how triangle meshes are written and read, in the current layout and in older ones. A mesh
 * pointer starts with a 64-bit number, 0 for null; the whole mesh follows where the number first
 * occurs, and later the number alone refers back to it. Writer and reader therefore keep state
 * along a stream, and the order of records matters. Reading also refuses corners that don't exist
 * and gives up normals that don't.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/posted/codes.h>
#include <cadcam/streams/meshrecords.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>
#include <tests/support/Records.h>

namespace
{

using namespace cadcam;
using misc::MakeAutoPointer;
using tests::FromBytes;
using tests::ToBytes;

template <class T>
using MeshPointer = misc::vxAutoPointer<vxTMesh<T>>;

constexpr auto Inch = measures::vxUnitsFactory::Inch;
constexpr auto NoNormal = MeshTriangle<float>::NoNormal;

/// A triangle with a normal for each corner.
template <class T>
vxTMesh<T> MakeTriangle(T size = 1)
{
    vxTMesh<T> mesh(Inch);
    // The normal indexes run against the point indexes, so a mix-up of the two shows.
    mesh.Replace({{0, 0, 0}, {size, 0, 0}, {0, size, 0}},
                 {{.points = {0, 1, 2}, .normals = {2, 1, 0}, .normal = {0, 0, 1}}},
                 {{0, 0, 1}, {0, 1, 0}, {1, 0, 0}});
    return mesh;
}

TEST(MeshRecord, HasTheStatedBytes)
{
    const std::size_t one = 1;
    const std::size_t three = 3;
    // The number of the mesh in its stream, then 2 for inches.
    const std::string first = ToBytes(std::int64_t{1}, 2);
    const std::string points = ToBytes(three, 0.0F, 0.0F, 0.0F, 1.0F, 0.0F, 0.0F, 0.0F, 1.0F, 0.0F);
    // Corner indexes take eight bytes each and normal indexes four, with the normal of the face
    // between them. In all, 12 + 44 + 56 + 44 = 156 bytes.
    const std::string triangles = ToBytes(one, std::size_t{0}, one, std::size_t{2}, 0.0F, 0.0F, 1.0F, 2, 1, 0);
    const std::string normals = ToBytes(three, 0.0F, 0.0F, 1.0F, 0.0F, 1.0F, 0.0F, 1.0F, 0.0F, 0.0F);
    const auto mesh = MakeAutoPointer<vxTMesh<float>>(MakeTriangle<float>());
    EXPECT_EQ(ToBytes(mesh), first + points + triangles + normals);
    EXPECT_EQ(ToBytes(mesh).size(), 156U);
    EXPECT_EQ(ToBytes(MeshPointer<float>()), ToBytes(std::int64_t{0}));
}

TEST(MeshRecord, StandsOnceInAStream)
{
    const auto mesh = MakeAutoPointer<vxTMesh<float>>(tests::Cube<float>());
    const auto twin = MakeAutoPointer<vxTMesh<float>>(tests::Cube<float>());
    const auto exact = MakeAutoPointer<vxTMesh<double>>(tests::Cube<double>());
    const auto large = tests::Block({2, 1, 1});
    const std::vector<MeshPointer<float>> meshes = {mesh, twin, large, {}, mesh};
    const std::string bytes = ToBytes(meshes, exact, meshes);
    // Two vector counts, three meshes in full, and eight bytes for each bare number: twin, null
    // and the repeated mesh in the first vector, and all five entries of the second.
    EXPECT_EQ(bytes.size(), 2 * 8 + ToBytes(mesh, large, exact).size() + (3 + 5) * 8);

    using Both =
        std::pair<std::pair<std::vector<MeshPointer<float>>, MeshPointer<double>>, std::vector<MeshPointer<float>>>;
    const auto [start, again] = FromBytes<Both>(bytes);
    const auto& [read, readExact] = start;
    EXPECT_TRUE(*read[0] == *mesh);
    EXPECT_TRUE(*read[2] == *large);
    EXPECT_TRUE(*readExact == *exact);
    EXPECT_TRUE(read[0] == read[1] && read[3].IsNull() && read == again);
}

TEST(MeshRecord, IsWrittenAnewWhenTheMeshHasChanged)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    RecordWriter writer(stream);
    const auto mesh = MakeAutoPointer<vxTMesh<double>>(tests::Cube<double>());
    // The reference is taken before the first writing, so the later change to points[0] calls no
    // method of the mesh, and its content has to show that it must be written again.
    std::vector<vxTPoint3d<double>>& points = mesh->EditPoints();
    writer(mesh);
    points[0].x = -1;
    RecordWriter copy = writer;
    copy(mesh);
    EXPECT_EQ(bytes.str().size(), 2 * ToBytes(mesh).size());
}

TEST(MeshRecord, TakesAnyNumber)
{
    // The mesh without the eight bytes of its own number, so that another can be put before it.
    const std::string mesh = ToBytes(MakeTriangle<float>()).substr(8);
    const std::int64_t address = -0x7fff12345678;
    const auto read =
        FromBytes<std::pair<MeshPointer<float>, MeshPointer<float>>>(ToBytes(address) + mesh + ToBytes(address));
    EXPECT_TRUE(*read.first == MakeTriangle<float>());
    EXPECT_TRUE(read.first == read.second);
}

/// The triangle as files of these versions have it.
TEST(MeshRecord, HasFewerFieldsInOldFiles)
{
    using Point = vxTPoint3d<double>;
    const Point a{0, 0, 0};
    const Point b{1, 0, 0};
    const Point c{0, 1, 0};
    const Point up{0, 0, 1};
    const std::size_t one = 1;
    const std::vector points = {a, b, c};
    const std::string indices = ToBytes(one, std::size_t{0}, one, std::size_t{2}, up);
    const std::string plain = ToBytes(2, points) + indices;
    const std::string full = plain + ToBytes(2, 1, 0, points);
    struct Case
    {
        std::uint32_t version;
        std::string bytes;
        bool isInInches = true;
        bool hasNormals = false;
    };
    // Versions 3 and 9 have no normal, so (0, 0, 1) has to follow from the corners. Up to 100 each
    // triangle has its own corners; from 101 they are indexes into shared points. Units come with
    // 112, the number of the mesh with 789 and corner normals with 961. Version 921 has no number,
    // although 789 has one.
    const Case cases[] = {
        {3, ToBytes(1, a, b, c), false},
        {9, ToBytes(1, a, b, c), false},
        {10, ToBytes(one, a, b, c, up), false},
        {100, ToBytes(one, a, b, c, up), false},
        {101, ToBytes(points) + indices, false},
        {111, ToBytes(points) + indices, false},
        {112, plain},
        {788, plain},
        {789, ToBytes(std::int64_t{5}) + plain},
        {921, plain},
        {960, ToBytes(std::int64_t{5}) + plain},
        {961, ToBytes(std::int64_t{5}) + full, true, true},
    };
    for (const auto& [version, bytes, isInInches, hasNormals] : cases)
    {
        SCOPED_TRACE(version);
        const auto mesh = FromBytes<MeshPointer<double>>(bytes, {.version = version});
        ASSERT_EQ(mesh->GetNumberOfTriangles(), 1U);
        EXPECT_EQ(mesh->GetUnits() == Inch, isInInches);
        EXPECT_EQ(mesh->GetNormals().size(), hasNormals ? 3U : 0U);
        const MeshTriangle<double>& triangle = mesh->GetTriangles()[0];
        EXPECT_EQ(mesh->GetTriangleVertex(0, 0), a);
        EXPECT_EQ(mesh->GetTriangleVertex(0, 1), b);
        EXPECT_EQ(mesh->GetTriangleVertex(0, 2), c);
        EXPECT_EQ(triangle.normal, up);
        EXPECT_EQ(triangle.normals[0], hasNormals ? 2 : NoNormal);
    }
    const std::size_t two = 2;
    // The first triangle uses a twice and has no area. It is left out, so one of two remains.
    EXPECT_EQ(
        FromBytes<MeshPointer<double>>(ToBytes(two, a, a, c, up, a, b, c, up), {.version = 50})->GetNumberOfTriangles(),
        1U)
        << "a triangle without an area";
    // A finite double, but above the largest float, about 3.4e38; the limit holds for a mesh of
    // doubles too.
    constexpr double TooLarge = 4e38;
    EXPECT_THAT(
        ([&] { FromBytes<MeshPointer<double>>(ToBytes(one, a, Point{TooLarge, 0, 0}, c, up), {.version = 50}); }),
        tests::Raises(codes::InfiniteCoordinates, u"Operation failed because meshes have infinity points"));
}

TEST(MeshRecord, BecomesAFloatMesh)
{
    std::istringstream source(ToBytes(MakeTriangle<double>()));
    misc::vxStdInputStream stream(&source);
    RecordReader reader(stream);
    const auto mesh = ReadDoubleMeshAsFloat(reader);
    EXPECT_EQ(mesh->GetUnits(), Inch);
    EXPECT_EQ(mesh->GetPoints(), MakeTriangle<float>().GetPoints());
}

TEST(MeshRecord, NeedsItsPointsButNotItsNormals)
{
    // One triangle over three points at the origin. It has no area, yet it stays, unlike the one
    // read in version 50.
    const std::string start = ToBytes(std::int64_t{1}, 1, std::vector<vxTPoint3d<float>>(3), std::size_t{1});
    // The table at the end has a single normal, so 0 is the one valid normal index.
    const auto read = [&](std::size_t corner, int normal)
    {
        return FromBytes<MeshPointer<float>>(start + ToBytes(std::size_t{0}, std::size_t{1}, corner) +
                                             ToBytes(vxTPoint3d<float>(), 0, normal, normal) +
                                             ToBytes(std::vector<vxTPoint3d<float>>(1)));
    };
    EXPECT_EQ(read(2, 0)->GetTriangles()[0].normals, (std::array{0, 0, 0}));
    for (const int normal : {-1, -2, 1, 1 << 30})
        EXPECT_EQ(read(2, normal)->GetTriangles()[0].normals, (std::array{0, NoNormal, NoNormal})) << normal;
    // Cut down to 32 bits, the last two would become 0 and -1, so they have to be checked at full
    // width.
    for (const std::size_t corner : {std::size_t{3}, std::size_t{1} << 32, std::size_t{0} - 1})
        EXPECT_THAT([&] { read(corner, 0); }, tests::Raises<vxcadcamException>(codes::IndexOutOfBounds)) << corner;
}

} // namespace
