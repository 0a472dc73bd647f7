#include <rovan/machine/v2xml/ReadMesh.h>

#include <cadcam/stl/binarystl.h>
#include <cadcam/stl/vxSTLParserException.h>
#include <cadcam/stl/vxTSTLTranslator.h>

#include <array>

namespace rovan
{
namespace
{

using Mesh = cadcam::vxTMesh<float>;

/// How many bytes are left.
std::size_t ReadRest(misc::vxBinInputStream& stream)
{
    std::array<char, 4096> bytes{};
    std::size_t length = 0;
    try
    {
        for (;;)
        {
            std::size_t count = bytes.size();
            stream.Read(bytes.data(), count);
            if (count == 0 || count > bytes.size()) // a host may tell an error by -1
                return length;
            length += count;
        }
    }
    catch (const misc::vxException&) // some streams raise at their end
    {
        return length;
    }
}

/// Other programs may put something of their own behind the triangles. But where whole triangles follow, or there were
/// none before, the file has a wrong count, and a part of the machine would be missing.
bool HidesTriangles(std::size_t rest, const Mesh& mesh)
{
    constexpr std::size_t TriangleSize = 50;
    return rest > 0 && (rest % TriangleSize == 0 || mesh.GetNumberOfTriangles() == 0);
}

} // namespace

cadcam::vxSTLColorInfo ReadMesh(vxIMachineStream& stream, const misc::vxstring& path, Mesh& mesh)
{
    if (stream.ProvidesMeshes())
    {
        Mesh provided = *stream.GetMesh(path, mesh.GetUnits());
        provided.SetUnits(mesh.GetUnits());
        provided.ComputeTriangleNormals();
        mesh = std::move(provided);
        return {};
    }
    cadcam::vxSTLColorInfo colors;
    const misc::vxAutoPointer<misc::vxBinInputStream> file = stream.OpenBinarySTL(path);
    if (!file)
    {
        cadcam::vxTSTLTranslator<>::ReadSTLFile(misc::vxFileName(path, false), mesh, colors, false, true);
        return colors;
    }

    Mesh read(mesh.GetUnits());
    colors = cadcam::ReadBinarySTL(*file, read, {});
    const std::size_t rest = ReadRest(*file);
    if (HidesTriangles(rest, read) || (rest > 0 && stream.RequiresExactBinarySTLSize()))
        throw cadcam::vxSTLParserException(cadcam::codes::InvalidSTLFormat);
    mesh = std::move(read);
    return colors;
}

} // namespace rovan
