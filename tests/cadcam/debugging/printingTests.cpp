/*
 * Checks the text that geometry gives in failed comparisons, and the files that Draw writes. The
 * printed forms must show enough digits to tell nearly equal values apart. A drawn mesh is read
 * back with the STL translator, while a drawn contour is checked by pieces of its SVG text.
 */
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx3dLine.h>
#include <cadcam/debugging/drawing.h>
#include <cadcam/stl/vxTSTLTranslator.h>
#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/vxMatrix.h>

#include <tests/support/Contours.h>
#include <tests/support/Files.h>
#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using testing::PrintToString;
using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

/// What a failed comparison shows.
TEST(Printers, ShowNumbers)
{
    // The sum differs from 0.3 in the last bit, and a shorter text would hide that.
    EXPECT_EQ(PrintToString(cadcam::vx2dBoundingBox<double>{{0.1 + 0.2, 0}, {1, 2}}),
              "(0.30000000000000004, 0) to (1, 2)");
    EXPECT_EQ(PrintToString(cadcam::vx3dBoundingBox<float>()), "empty box");
    EXPECT_EQ(PrintToString(cadcam::vxMatrix<float, 3, 3>({1, 0, 5, 0, 1, 0.1F, 0, 0, 1})),
              "[1 0 5 | 0 1 0.1 | 0 0 1]");

    EXPECT_EQ(PrintToString(PolyLine({{0, 0}, {1, 2}})), "polyline {(0, 0), (1, 2)}");
    // The arc starts at 270 degrees, below its centre (1, 1), so at (1, 0), where the line ends. A
    // sweep of 90 degrees takes it to (2, 1).
    EXPECT_EQ(PrintToString(tests::MakeContour(Line({0, 0}, {1, 0}), Arc({1, 1}, 1, 270, 90))),
              "contour {line (0, 0) to (1, 0), "
              "arc (1, 0) to (2, 1) about (1, 1) with radius 1, 90 degrees from 270}");
    EXPECT_EQ(PrintToString(cadcam::vx3dLine<float>({0, 0, 0}, {1, 2, 3})), "line (0, 0, 0) to (1, 2, 3)");

    EXPECT_THAT(PrintToString(tests::Cube<float>()),
                testing::AllOf(testing::StartsWith("mesh of 8 points {(0, 0, 0), (0, 0, 1), "),
                               testing::HasSubstr(" and 12 triangles {")));
}

TEST(Draw, MakesFilesThatOtherProgramsOpen)
{
    const tests::TemporaryFolder folder;
    const std::string stl = folder.Path() / "cube.stl";
    cadcam::Draw(tests::Cube<double>(), stl.c_str());
    cadcam::vxTMesh<float> read(measures::vxMeasurable::Units::Metric);
    cadcam::vxSTLColorInfo colors;
    cadcam::vxTSTLTranslator<>::ReadSTLFile(misc::vxFileName(stl.c_str(), false), read, colors, false, true);
    // Two triangles for each of the six faces.
    EXPECT_EQ(read.GetNumberOfTriangles(), 12);

    const std::string svg = folder.Path() / "outline.svg";
    cadcam::Draw(tests::MakeContour(Line({0, 0}, {10, 0}), Arc({10, 5}, 5, 270, 180)), svg.c_str());
    const std::string text = tests::ReadBytes(svg);
    // The arc bulges to x = 15, so the drawing measures 15 by 10. A margin of 0.75 on each side
    // gives 16.5 by 11.5, and y from 0 to 10 appears as -10 to 0.
    EXPECT_THAT(text, testing::HasSubstr("viewBox=\"-0.75 -10.75 16.5 11.5\""));
    EXPECT_THAT(text, testing::HasSubstr("<path d=\"M0 0L10 0\"/>"));
    // The half circle is written as two quarters that meet at (15, 5).
    EXPECT_THAT(text, testing::HasSubstr("A5 5 0 0 1 15 5A5 5 0 0 1 10 10\"/>"));
    EXPECT_THAT(text, testing::EndsWith("</svg>\n"));
}

} // namespace
