/*
 * Turns STL text into a mesh and back. Reading takes facets from a vxASTLParser one at a time and
 * hands each to a ParseSTLStream, which touches the mesh only in InstallMesh, after the last
 * facet. Writing goes straight from the mesh to the stream, one facet per write, with line ends of
 * CR and LF.
 */
#include <cadcam/stl/asciistl.h>

#include <cadcam/stl/vxASTLParser.h>

#include <algorithm>
#include <charconv>
#include <string_view>

namespace cadcam
{
namespace
{

void AppendCoordinates(std::string& line, const vxTPoint3d<float>& point)
{
    for (const auto axis : Axes<vxTPoint3d<float>>)
    {
        char digits[32];
        // Doesn't depend on the locale, so the decimal point stays a point. 1234567 becomes
        // 1.23457e+06, and even -1.17549e-38 fits easily.
        const auto result = std::to_chars(digits, digits + sizeof digits, point.*axis, std::chars_format::general, 6);
        line += ' ';
        line.append(digits, static_cast<std::size_t>(result.ptr - digits));
    }
    line += "\r\n";
}

} // namespace

void ReadASCIISTL(const std::string& text, vxTMesh<float>& mesh, const STLReadOptions& options)
{
    constexpr std::size_t LinesOfFacet = 7; // as programs write it
    const auto lines = static_cast<std::size_t>(std::ranges::count(text, '\n'));
    // Only a guess to reserve memory by: 700 line feeds promise 100 facets.
    ParseSTLStream parse(mesh.GetPrecision(), options, lines / LinesOfFacet);
    vxASTLParser parser(text);
    while (const std::optional<STLFacet> facet = parser.ReadFacet())
        parse.StoreTriangle(*facet);
    parse.InstallMesh(mesh);
}

void WriteASCIISTL(misc::vxBinOutputStream& stream, const vxTMesh<float>& mesh)
{
    const auto write = [&stream](std::string_view text) { stream.Write(text.data(), text.size()); };
    const std::vector<vxTPoint3d<float>>& points = mesh.GetPoints();
    write("solid ascii\r\n");
    for (const MeshTriangle<float>& triangle : mesh.GetTriangles())
    {
        std::string lines = "  facet normal";
        AppendCoordinates(lines, triangle.normal);
        lines += "    outer loop\r\n";
        for (const std::uint32_t point : triangle.points)
        {
            lines += "      vertex";
            AppendCoordinates(lines, points[point]);
        }
        lines += "    endloop\r\n  endfacet\r\n";
        write(lines);
    }
    write("endsolid\r\n");
}

} // namespace cadcam
