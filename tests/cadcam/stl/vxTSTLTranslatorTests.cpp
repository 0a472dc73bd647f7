/*
 * Checks reading and writing of whole STL files, binary and text, down to single bytes. The tests
 * write bytes into a temporary folder, let the translator read them into the mesh of the fixture
 * and compare that mesh with one rectangle of two facets. Before a read the mesh is often set to a
 * cube, which shows whether old contents were replaced on success or left alone on failure. Sizes
 * follow from the binary layout: 80 bytes of header, 4 of facet count and 50 for a facet, so the
 * rectangle takes 184.
 */
#include <cadcam/mesh/welding.h>
#include <cadcam/stl/vxSTLParserException.h>
#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxStdInputStream.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/GermanHost.h>
#include <tests/support/Meshes.h>
#include <tests/support/STLFiles.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <algorithm>
#include <cctype>
#include <fstream>
#include <limits>
#include <random>

using namespace cadcam::codes;
#include <sstream>

namespace
{

using cadcam::STLFacet;
using cadcam::vxSTLParserException;
using Translator = cadcam::vxTSTLTranslator<>;
using Mesh = Translator::Mesh;
using Point = Mesh::Point;

constexpr float Infinity = std::numeric_limits<float>::infinity();
constexpr float NoNumber = std::numeric_limits<float>::quiet_NaN();

/// Two facets with the corners of one rectangle. Their computed normals are unit vectors.
constexpr Point A{0.25F, 0, 1.5F};
// The coordinates are sums of powers of two, so floats hold them exactly and meshes read from text
// and from binary files can be compared without a tolerance.
constexpr Point B{2.25F, 0, 1.5F};
constexpr Point C{2.25F, 0.5F, 1.5F};
constexpr Point D{0.25F, 0.5F, 1.5F};
constexpr Point Up{0, 0, 1};

// The facets share the diagonal from A to C, so their six corners are only four different points.
std::vector<STLFacet> Rectangle(const Point& normal = Up)
{
    return {{normal, {A, B, C}}, {normal, {A, C, D}}};
}

std::vector<STLFacet> operator+(std::vector<STLFacet> left, const std::vector<STLFacet>& right)
{
    left.insert(left.end(), right.begin(), right.end());
    return left;
}

// Points are numbered in the order in which they first appear in the file: A, B, C and then D. A
// reader that shares points in another order would fail the comparison.
Mesh RectangleMesh()
{
    return {
        {A, B, C, D}, {{.points = {0, 1, 2}, .normal = Up}, {.points = {0, 2, 3}, .normal = Up}}, Mesh::Units::Metric};
}

const std::string RectangleText = "solid rectangle\n"
                                  "  facet normal 0 0 1\n"
                                  "    outer loop\n"
                                  "      vertex 0.25 0 1.5\n"
                                  "      vertex 2.25 0 1.5\n"
                                  "      vertex 2.25 0.5 1.5\n"
                                  "    endloop\n"
                                  "  endfacet\n"
                                  "  facet normal 0 0 1\n"
                                  "    outer loop\n"
                                  "      vertex 0.25 0 1.5\n"
                                  "      vertex 2.25 0.5 1.5\n"
                                  "      vertex 0.25 0.5 1.5\n"
                                  "    endloop\n"
                                  "  endfacet\n"
                                  "endsolid rectangle\n";

// The search goes on behind the inserted text. Otherwise replacing "\n" by "\r\n" would find the
// same line break again and never end. The old text must not be empty, as it would then be found
// at every place.
std::string Replaced(std::string text, std::string_view old, std::string_view fresh)
{
    for (std::size_t place = 0; (place = text.find(old, place)) != std::string::npos; place += fresh.size())
        text.replace(place, old.size(), fresh);
    return text;
}

std::string InCapitals(std::string text)
{
    // The letter is taken as unsigned char because std::toupper is undefined for negative values
    // other than EOF.
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return text;
}

class vxTSTLTranslatorTest : public testing::Test
{
protected:
    // Reads the file at path into the mesh of the fixture; Read writes the bytes there first.
    // Tests that check a file written by the translator call this one directly.
    cadcam::vxSTLColorInfo ReadFile(bool useFileNormals = false, bool mergeVertices = true)
    {
        cadcam::vxSTLColorInfo colors;
        Translator::ReadSTLFile(name, mesh, colors, useFileNormals, mergeVertices);
        return colors;
    }
    cadcam::vxSTLColorInfo Read(std::string_view bytes, bool useFileNormals = false, bool mergeVertices = true)
    {
        tests::WriteBytes(path, bytes);
        return ReadFile(useFileNormals, mergeVertices);
    }
    bool ReadStream(misc::vxBinInputStream& stream)
    {
        cadcam::vxSTLColorInfo colors;
        Translator::ReadBinarySTL(stream, mesh, colors);
        return colors.hasColor;
    }

    // The order of these members matters: path is made from folder and name from path, and members
    // are initialized in the order of their declaration.
    const tests::TemporaryFolder folder;
    const std::filesystem::path path = folder.Path() / "mesh.stl";
    const misc::vxFileName name{path.string(), false};
    Mesh mesh{Mesh::Units::Metric};
};

struct File
{
    std::string madeWith;
    std::string bytes;
};

TEST_F(vxTSTLTranslatorTest, ReadsTheSameMeshFromFilesOfManyPrograms)
{
    const std::string nearlyFacets = "  facet normal 0 0 0\n outer loop\n vertex 1 1 1\n vertex 2 2 2\n vertex 3 3 3\n"
                                     " endloop\n endfacet\n";
    // Two facets with a repeated corner, and one whose third corner (4.25, 0, 1.5) lies on the
    // line through the others. They have to be dropped even where the file gives a good normal.
    const std::vector<STLFacet> withoutArea = {{{}, {A, B, B}}, {Up, {A, B, A}}, {{}, {A, B, B + (B - A)}}};
    // A coordinate that is no number only drops its facet. An infinite one makes the whole file
    // fail, as a later test shows.
    const std::vector<STLFacet> withoutPlace = {{Up, {A, B, {0, NoNumber, 0}}}};
    const File files[] = {
        {"binary", tests::BinarySTL("STL File", Rectangle())},
        {"binary, header like text", tests::BinarySTL("solid rectangle", Rectangle())},
        {"binary, header of zeros", tests::BinarySTL(std::string(80, '\0'), Rectangle())},
        {"binary, no normals", tests::BinarySTL("", Rectangle({}))},
        {"binary, tiny normals", tests::BinarySTL("", Rectangle({1e-7F, 0, 0}))},
        {"binary, normals by a division by zero", tests::BinarySTL("", Rectangle({NoNumber, 0, Infinity}))},
        {"binary, facets without area", tests::BinarySTL("", withoutArea + Rectangle() + withoutArea)},
        {"binary, facets without a place", tests::BinarySTL("", withoutPlace + Rectangle())},
        {"text", RectangleText},
        {"text, lines of Windows", Replaced(RectangleText, "\n", "\r\n")},
        {"text, capitals", InCapitals(RectangleText)},
        {"text, long name in capitals", InCapitals(Replaced(RectangleText, " rectangle", std::string(200, 'x')))},
        {"text, exponents", Replaced(Replaced(RectangleText, "2.25", "+2.250000E+00"), "1.5", ".15e1")},
        {"text, no normals", Replaced(RectangleText, "0 0 1\n", "0 0 0\n")},
        {"text, normals that are no numbers", Replaced(RectangleText, "0 0 1\n", "nan -nan(ind) -1.#IND00\n")},
        {"text, tabs and no blanks", Replaced(Replaced(RectangleText, "  ", "\t"), "endfacet\n", "end facet\n\n")},
        {"text, comments, colours, two solids",
         "# made by hand\n" + Replaced(RectangleText,
                                       "  endfacet\n  facet",
                                       "  endfacet\nendsolid\n\n# more\nsolid\ncolor 0.1 0.2 .3\nfacet")},
        {"text, facet without area", Replaced(RectangleText, "endsolid", nearlyFacets + "endsolid")},
        {"text, no end", Replaced(RectangleText, "endsolid rectangle\n", "")},
        {"text, zeros behind the end", RectangleText + std::string(100, '\0') + "?"},
    };
    for (const File& file : files)
        for (const bool useFileNormals : {false, true})
        {
            SCOPED_TRACE(file.madeWith + (useFileNormals ? ", its normals" : ""));
            // The cube must be gone after reading, so old points or triangles that stay behind are
            // noticed.
            mesh = tests::Cube<float>();
            // The loop goes on after a failure, so one bad file does not hide the results of the
            // others.
            EXPECT_NO_THROW(Read(file.bytes, useFileNormals));
            // The mesh is the same with and without the normals of the file, because those that
            // are zero, too short or no numbers are computed anyway.
            EXPECT_EQ(mesh, RectangleMesh());
            // Dropped facets must not count for the box either: the corner at x = 4.25 would widen
            // it beyond 2.25.
            EXPECT_EQ(mesh.GetBoundingBox(), RectangleMesh().GetBoundingBox());
        }
}

TEST_F(vxTSTLTranslatorTest, TakesNormalsAndSharesPointsAsAskedFor)
{
    // Far from a unit vector, but long enough to be taken over unchanged. The length of 1e-7 in
    // the test above is too short for that.
    const Point skew{0, 0, 2e-6F};
    const std::string bytes = tests::BinarySTL("", Rectangle(skew));
    Read(bytes, true, false);
    // Without merging, each facet keeps three points of its own, so A and C are there twice.
    Mesh expected({A, B, C, A, C, D},
                  {{.points = {0, 1, 2}, .normal = skew}, {.points = {3, 4, 5}, .normal = skew}},
                  Mesh::Units::Metric);
    EXPECT_EQ(mesh, expected);
    EXPECT_EQ(mesh.GetBoundingBox(), RectangleMesh().GetBoundingBox());

    Read(bytes, false, false);
    // The normals of the file were not asked for this time, so the skew ones have to give way to
    // computed ones.
    expected.ComputeTriangleNormals();
    EXPECT_EQ(mesh, expected);
}

TEST_F(vxTSTLTranslatorTest, KeepsFacetsWhoseNormalsAreBeyondAllNumbers)
{
    // The edges from the first corner are about (1, 1.5, 3e38) and (-2, -0.5, -4.25). Their cross
    // product contains 3e38 * -2 = -6e38, which is more than a float can hold, so the normal can
    // not be computed in floats. The facet has an area and must be kept nevertheless.
    STLFacet facet{{}, {{{1, 0.5F, 3.25F}, {2, 2, 3e38F}, {-1, 0, -1}}}};
    for (int turn = 0; turn < 3; ++turn)
    {
        Read(tests::BinarySTL("", {facet}));
        EXPECT_EQ(mesh.GetNumberOfTriangles(), 1U) << testing::PrintToString(facet.vertices);
        // Moves the huge coordinate from z to y and then to x, so that the overflow happens in
        // other components of the normal as well.
        for (Point& vertex : facet.vertices)
            vertex = {vertex.y, vertex.z, vertex.x};
    }
}

TEST_F(vxTSTLTranslatorTest, SharesPointsAsIfTheyWereWeldedAfterwards)
{
    // The fixed seed gives the same numbers in each run, so a failure can be repeated.
    std::mt19937 random(1);
    std::uniform_int_distribution<int> place(-2, 2);
    std::uniform_int_distribution<int> shift(-2, 2);
    // Yields a multiple of 8 from -16 to 16, shifted by up to 5e-7. Just above 8 neighbouring
    // floats are about 9.5e-7 apart, so there the cast itself moves a point, while around 0 the
    // small shifts survive.
    const auto getCoordinate = [&] // around halves of the precision, and where floats are as far apart as that
    { return static_cast<float>(place(random) * 8 + shift(random) * 2.5e-7); };
    std::vector<STLFacet> facets(20'000);
    for (STLFacet& facet : facets)
        for (Point& vertex : facet.vertices)
            vertex = {getCoordinate(), getCoordinate(), getCoordinate()};

    const std::string bytes = tests::BinarySTL("", facets);
    Read(bytes, false, false);
    Mesh expected = mesh;
    // Reading with merging has to give the same result as this separate step, including the order
    // of the points and the triangles that remain.
    cadcam::WeldMeshPoints(expected, expected.GetPrecision());
    Read(bytes);
    EXPECT_EQ(mesh, expected);
    EXPECT_EQ(mesh.GetBoundingBox(), expected.GetBoundingBox());
    // Makes sure that merging really happened, since without it there are three points for each
    // triangle.
    EXPECT_LT(mesh.GetPoints().size(), mesh.GetNumberOfTriangles());
}

TEST_F(vxTSTLTranslatorTest, ReportsDamageAndLeavesTheMeshAsItWas)
{
    const std::string binary = tests::BinarySTL("", Rectangle());
    // An error has to be noticed before the mesh is touched, also when good facets come first, as
    // in the text that is cut within its second facet. A coordinate of 3.1e38 is already refused
    // as infinite, while the 3e38 of an earlier test is not. For the decimal comma the place is
    // 4:15, since the comma follows six blanks, "vertex " and the 2 on the line with number 4.
    const struct
    {
        std::string damage;
        std::string bytes;
        std::uint32_t error;
        misc::vxstring message;
    } files[] = {
        {"cut", binary.substr(0, 180), InvalidSTLFormat, u"Invalid .stl file format!"},
        {"bytes behind the end", binary + "?", InvalidSTLFormat, u"Invalid .stl file format!"},
        {"no STL", std::string(200, '?'), InvalidSTLFormat, u"Invalid .stl file format!"},
        {"too far away",
         tests::BinarySTL("", Rectangle() + std::vector<STLFacet>{{Up, {A, B, {0, 3.1e38F, 0}}}}),
         InfiniteCoordinates,
         u"Operation failed because meshes have infinity points"},
        {"infinite",
         tests::BinarySTL("", {{Up, {A, A, {0, -Infinity, NoNumber}}}}),
         InfiniteCoordinates,
         u"Operation failed because meshes have infinity points"},
        {"infinite in text",
         Replaced(RectangleText, "2.25", "-1e39"),
         InfiniteCoordinates,
         u"Operation failed because meshes have infinity points"},
        {"text cut in a facet",
         RectangleText.substr(0, RectangleText.rfind("endloop") + 6),
         UnexpectedEndOfStream,
         u"Unexpected end of input stream occurred when reading .stl file"},
        {"decimal commas",
         Replaced(RectangleText, "2.25", "2,25"),
         0,
         u"\tUnexpected symbol at: 4:15\n Previous line: '      vertex 0.25 0 1.5'\n"
         u" Current line: \"      vertex 2,\"\n"},
    };
    for (const auto& file : files)
    {
        SCOPED_TRACE(file.damage);
        mesh = tests::Cube<float>();
        EXPECT_THAT([&] { Read(file.bytes); }, tests::Raises(file.error, file.message));
        EXPECT_EQ(mesh, tests::Cube<float>());
    }

    // An empty file is no error, but it does not clear the mesh either.
    EXPECT_NO_THROW(Read(""));
    EXPECT_EQ(mesh, tests::Cube<float>()) << "an empty file";
    // A folder is reported like a file that does not exist.
    for (const std::filesystem::path& wrong : {folder.Path(), folder.Path() / "missing.stl"})
        EXPECT_THAT(
            [&]
            {
                cadcam::vxSTLColorInfo colors;
                Translator::ReadSTLFile({wrong.string(), false}, mesh, colors, false, true);
            },
            tests::Raises<vxSTLParserException>(FileNotFound));
}

TEST_F(vxTSTLTranslatorTest, TellsTheFormsApart)
{
    const std::vector<STLFacet> one = {{Up, {A, B, C}}};
    // The word "solid" at the start decides nothing, as binary headers may contain it too.
    const struct
    {
        std::string description;
        std::string bytes;
        bool isBinary;
    } files[] = {
        {"one facet, header like text", tests::BinarySTL("solid", one), true},
        {"no facets", tests::BinarySTL("", {}), true},
        {"short text", "solid a\nendsolid a\n", false},
        {"short text behind a comment", "#\tmesh\nsolid a\n", false},
        {"a comment as long as the test looks", "# " + std::string(200, 'x') + "\n" + RectangleText, false},
        {"text behind a mark", "\xEF\xBB\xBF" + RectangleText, false},
        {"header like text, bytes behind the end", tests::BinarySTL("solid", Rectangle()) + "?", true},
        {"short, bytes behind the end", tests::BinarySTL("", one) + "?", true},
        {"short, header like text, bytes behind the end", tests::BinarySTL("solid", one) + "?", true},
        {"empty", "", false},
    };
    for (const auto& file : files)
    {
        tests::WriteBytes(path, file.bytes);
        // With false as the second argument, bytes behind the last facet are tolerated. The next
        // test passes true, which turns a wrong size into an error.
        EXPECT_EQ(Translator::IsBinarySTLFile(name, false), file.isBinary) << file.description;
    }
    // A missing file gives false, even with the strict check.
    EXPECT_FALSE(Translator::IsBinarySTLFile({(folder.Path() / "missing.stl").string(), false}, true));
}

TEST_F(vxTSTLTranslatorTest, KnowsTheSizeOfHugeFiles)
{
    // 84 + 50 * 43,000,000 is just above 2^31 and 84 + 50 * 86,000,000 just above 2^32, so sizes
    // kept in 32 bits would overflow. The last count also exceeds 2^31 and has to be read as
    // unsigned.
    for (const std::size_t facets : {43'000'000UL, 86'000'000UL, 4'000'000'000UL}) // from 2, 4 and 186 GiB on
    {
        // Writes a header and the stated number of facets, but no facets; resize_file then brings
        // the file to the size that fits this number.
        tests::WriteBytes(path, tests::BinarySTL("solid", {}, facets));
        std::filesystem::resize_file(path, 84 + 50 * facets); // a gap takes no room on the disk
        EXPECT_TRUE(Translator::IsBinarySTLFile(name, true));
        // One byte less no longer fits the facet count, which has to be noticed at these sizes
        // too.
        std::filesystem::resize_file(path, 84 + 50 * facets - 1);
        EXPECT_THAT([&] { (void)Translator::IsBinarySTLFile(name, true); },
                    tests::Raises<vxSTLParserException>(InvalidSTLFormat));
    }
}

/// A host's stream, which gives what it has at the moment.
class SlowStream final : public misc::vxBinInputStream
{
public:
    explicit SlowStream(std::string bytes) : m_bytes(std::move(bytes)) {}

    // On entry count is the number of bytes wanted, on return the number given. It is at most 33,
    // so a header of 80 bytes takes at least three calls and the reader has to ask again until a
    // part is complete. At the end count becomes 0 and nothing is thrown.
    void Read(char* buffer, std::size_t& count) override
    {
        count = m_bytes.copy(buffer, std::min<std::size_t>(count, 33), m_next);
        m_next += count;
    }

private:
    std::string m_bytes;
    std::size_t m_next = 0;
};

TEST_F(vxTSTLTranslatorTest, TakesOneSTLFromAStream)
{
    const std::string bytes = tests::BinarySTL("COLOR=rgba", Rectangle());
    // Two files and a remainder in a row: the reader must take exactly 184 bytes each time and may
    // not read ahead, or the next read would start at the wrong place.
    std::istringstream source(bytes + bytes + "rest");
    misc::vxStdInputStream stream(&source);
    for (int count = 0; count < 2; ++count)
    {
        mesh.Clear();
        EXPECT_TRUE(ReadStream(stream));
        EXPECT_EQ(mesh, RectangleMesh());
    }
    char rest[4];
    // The size goes in as the room in the buffer and comes back as the number of bytes read.
    std::size_t size = sizeof rest;
    stream.Read(rest, size);
    EXPECT_EQ(std::string(rest, size), "rest");

    SlowStream slow(bytes);
    mesh.Clear();
    ReadStream(slow);
    EXPECT_EQ(mesh, RectangleMesh());
}

TEST_F(vxTSTLTranslatorTest, ReportsAStreamThatEndsTooEarly)
{
    mesh = tests::Cube<float>();
    // The header promises 4,294,967,295 facets where only two follow. A reader that reserved
    // memory for that number, at 50 bytes each more than 200 GB, would fail in another way than
    // expected here.
    const std::string bytes = tests::BinarySTL("", Rectangle(), std::numeric_limits<std::uint32_t>::max());
    const auto readStart = [&](std::size_t size)
    {
        std::istringstream source(bytes.substr(0, size));
        misc::vxStdInputStream stream(&source);
        ReadStream(stream);
    };
    // Where a part has begun, the error comes as an exception of the STL parser. At the borders 0,
    // 80, 84, 134 and 184 nothing of the next part is there, and a vxmiscException is expected
    // instead.
    for (const std::size_t insideOfAPart : {1, 79, 82, 85, 183})
        EXPECT_THAT([&] { readStart(insideOfAPart); }, tests::Raises<vxSTLParserException>(UnexpectedEndOfStream))
            << insideOfAPart;
    for (const std::size_t betweenParts : {0, 80, 84, 134, 184})
        EXPECT_THAT([&] { readStart(betweenParts); }, tests::Raises<vxmiscException>(misc::codes::UnexpectedEndOfInput))
            << betweenParts;
    // The cube has survived although two complete facets had been read in the longest of these
    // runs.
    EXPECT_EQ(mesh, tests::Cube<float>());

    // This stream also ends at the border 184, but it just gives 0 bytes. The reader has to notice
    // that itself instead of asking forever.
    SlowStream slow(bytes);
    EXPECT_THAT([&] { ReadStream(slow); }, tests::Raises<vxSTLParserException>(UnexpectedEndOfStream));
}

TEST_F(vxTSTLTranslatorTest, WritesBinaryFiles)
{
    cadcam::vxSTLColorInfo colors{.hasColor = true, .color = {1, 2, 0, 255}, .hasMaterial = false, .material = {}};
    // The length is given because the colour contains a zero byte, at which the string would end
    // otherwise.
    const std::string start("COLOR=\1\2\0\xFF", 10);
    // Cuts off the header and puts two zeros where the helper leaves the bytes 1F 7C, as the
    // writer is expected to write zeros there. The zeros need their length as well, or they would
    // be an empty text.
    const std::string facets = Replaced(tests::BinarySTL("", Rectangle()).substr(80), "\x1F\x7C", {"\0\0", 2});
    Translator::WriteSTLFile(name, RectangleMesh(), colors);
    EXPECT_EQ(tests::ReadBytes(path), start + std::string(70, ' ') + facets);
    EXPECT_EQ(ReadFile(), colors);

    // With two flags instead of colours the writer chooses the binary form by the first and keeps
    // the header of the old file by the second.
    Translator::WriteSTLFile(name, RectangleMesh(), true, true);
    EXPECT_EQ(tests::ReadBytes(path), start + std::string(70, ' ') + facets) << "the header stays";

    colors.hasMaterial = true;
    // The octal escapes in the expected text are these numbers from 12 down to 1. Colour and
    // material take 10 + 22 = 32 bytes, and 48 blanks fill the header.
    colors.material = {12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1};
    Translator::WriteSTLFile(name, RectangleMesh(), colors);
    EXPECT_EQ(tests::ReadBytes(path),
              start + ",MATERIAL=\14\13\12\11\10\7\6\5\4\3\2\1" + std::string(48, ' ') + facets);
    EXPECT_EQ(ReadFile(), colors);

    const std::string plain = "STL File" + std::string(72, ' ') + facets;
    // The material is still set, yet it is not written without a colour: the plain header is
    // expected.
    colors.hasColor = false;
    Translator::WriteSTLFile(name, RectangleMesh(), colors);
    EXPECT_EQ(tests::ReadBytes(path), plain);
    std::filesystem::remove(path);
    Translator::WriteSTLFile(name, RectangleMesh(), true, true);
    EXPECT_EQ(tests::ReadBytes(path), plain) << "no header to keep";

    // An old file that is shorter than a header still has its bytes kept, filled up with blanks to
    // 80. The mesh is empty, so only the count of zero follows.
    tests::WriteBytes(path, "short");
    Translator::WriteSTLFile(name, Mesh(Mesh::Units::Metric), true, true);
    EXPECT_EQ(tests::ReadBytes(path), "short" + std::string(75, ' ') + std::string(4, '\0'));
}

TEST_F(vxTSTLTranslatorTest, WritesAndReadsTextInAGermanHost)
{
    // Has to live until the end of the test, since both writing and reading are to happen under
    // the German settings.
    const tests::GermanHost host;
    if (!host.IsGerman())
        GTEST_SKIP() << "no German locale";

    // Chosen for what a German locale would spoil: -0.5 would get a decimal comma and 100000 a
    // point between its thousands.
    Mesh odd(
        {{1e-7F, -0.5F, 1234567}, B, C}, {{.points = {0, 1, 2}, .normal = {0, 100000, NoNumber}}}, Mesh::Units::Metric);
    Translator::WriteSTLFile(name, odd, false, false);
    EXPECT_EQ(tests::ReadBytes(path),
              "solid ascii\r\n"
              "  facet normal 0 100000 nan\r\n"
              "    outer loop\r\n"
              "      vertex 1e-07 -0.5 1.23457e+06\r\n"
              "      vertex 2.25 0 1.5\r\n"
              "      vertex 2.25 0.5 1.5\r\n"
              "    endloop\r\n"
              "  endfacet\r\n"
              "endsolid\r\n");
    ReadFile();
    // Numbers are written with six significant digits, so 1234567 comes back as 1234570. The
    // normals are left out of the comparison, as they are computed from the points when reading.
    EXPECT_EQ(mesh.GetPoints(), (std::vector<Point>{{1e-7F, -0.5F, 1234570}, B, C}));
}

TEST_F(vxTSTLTranslatorTest, KeepsTheOldFileWhenWritingFails)
{
    tests::WriteBytes(path, RectangleText);
    {
        // The inner block ends the life of the disk before the old file is compared.
        const tests::FullDisk disk(100);
        EXPECT_THAT([&] { Translator::WriteSTLFile(name, RectangleMesh(), {}); },
                    tests::Raises<vxmiscException>(misc::codes::CantWrite));
        EXPECT_THAT([&] { Translator::WriteSTLFile(name, RectangleMesh(), false, false); },
                    tests::Raises<vxmiscException>(misc::codes::CantWrite));
    }
    // Both forms failed while writing, and still the old text has to be there unchanged.
    EXPECT_EQ(tests::ReadBytes(path), RectangleText);

    // An empty old file is refused when its header should be kept, unlike the one with five bytes
    // in the test for binary files.
    tests::WriteBytes(path, "");
    EXPECT_THAT([&] { Translator::WriteSTLFile(name, RectangleMesh(), true, true); },
                tests::Raises<vxmiscException>(misc::codes::UnexpectedEndOfInput))
        << "no header in the old file";

    // The folder for the file does not exist, so it can not be created. The message has to name
    // the path as it is shown to users.
    const misc::vxFileName wrong((folder.Path() / "missing" / "mesh.stl").string(), false);
    EXPECT_THAT(
        [&] { Translator::WriteSTLFile(wrong, RectangleMesh(), {}); },
        tests::Raises(0, u"Can not use " + misc::GetShownPath(wrong.GetFullPath()) + u" to write an STL file."));
}

} // namespace
