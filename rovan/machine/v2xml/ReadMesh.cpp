#include <rovan/machine/v2xml/ReadMesh.h>

#include <cadcam/stl/binarystl.h>
#include <cadcam/stl/vxSTLParserException.h>
#include <cadcam/stl/vxTSTLTranslator.h>

namespace rovan
{
namespace
{

using Mesh = cadcam::vxTMesh<float>;

bool IsAtEnd(misc::vxBinInputStream& stream)
{
    char byte = 0;
    std::size_t count = 1;
    try
    {
        stream.Read(&byte, count);
    }
    catch (const misc::vxException&) // some streams raise at their end
    {
        return true;
    }
    return count == 0;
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
    const misc::vxAutoPointer<misc::vxBinInputStream> file = stream.OpenBinarySTL(path);
    if (!file)
        return cadcam::vxTSTLTranslator::ReadSTLFile(misc::vxFileName(path, false), mesh, {});

    Mesh read(mesh.GetUnits());
    const cadcam::vxSTLColorInfo colors = cadcam::ReadBinarySTL(*file, read, {});
    if (stream.RequiresExactBinarySTLSize() && !IsAtEnd(*file))
        throw cadcam::vxSTLParserException(3501);
    mesh = std::move(read);
    return colors;
}

} // namespace rovan
