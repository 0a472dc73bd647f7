#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/stl/vxSTLColorInfo.h>

#include <misc/files/vxBinInputStream.h>
#include <misc/files/vxFileName.h>

namespace cadcam
{

/// Reads and writes the meshes of machines, stocks and tools in STL files, binary and ASCII.
///
/// Nothing is kept between two calls, so many files may be read at once. There are only meshes in float.
template <class T = float, class Point = vxTPoint3d<T>, class Normal = Point>
class ROVAN_API vxTSTLTranslator
{
public:
    using Mesh = vxTMesh<T>;

    /// Replaces the points and triangles of the mesh, which has the units of the file already. An empty file, like any
    /// error, leaves it as it was.
    /// @param colors gets what the header of a binary file holds
    /// @param useFileNormals else, and where the file has none, they are computed from the corners
    /// @param mergeVertices facets share points as by WeldMeshPoints; else each has three of its own
    /// @throws vxSTLParserException FileNotFound without a file, InvalidSTLFormat for a binary one of a wrong size,
    /// UnexpectedEndOfStream for an ASCII one that ends inside a facet
    /// @throws misc::vxException InfiniteCoordinates for a coordinate beyond 3e38, and one that shows the first wrong
    /// character of an ASCII file
    static void ReadSTLFile(const misc::vxFileName& fileName, Mesh& mesh, vxSTLColorInfo& colors, bool useFileNormals,
                            bool mergeVertices);

    /// Reads a binary STL with its normals, and nothing of what follows it in the stream.
    /// @throws vxSTLParserException UnexpectedEndOfStream when the stream ends inside a facet, and whatever the stream
    /// raises when it ends before one; the mesh then stays as it was
    static void ReadBinarySTL(misc::vxBinInputStream& stream, Mesh& mesh, vxSTLColorInfo& colors);

    /// False also for a file that is empty or not there.
    /// @throws vxSTLParserException InvalidSTLFormat for a binary file of a wrong size, if the size is to be checked
    [[nodiscard]] static bool IsBinarySTLFile(const misc::vxFileName& fileName, bool checkSize);

    /// Writes a binary file with these colours in its header. Until the end the old file stays as it was, whole.
    /// @throws misc::vxException "Can not use ... to write an STL file." when the file may not be written
    /// @throws vxmiscException CantWrite when writing fails
    static void WriteSTLFile(const misc::vxFileName& fileName, const Mesh& mesh, const vxSTLColorInfo& colors);

    /// The same without colours.
    /// @param keepHeader takes over the first 80 bytes of the old file into a binary one
    static void WriteSTLFile(const misc::vxFileName& fileName, const Mesh& mesh, bool binary, bool keepHeader);
};

extern template class vxTSTLTranslator<float>;

} // namespace cadcam
