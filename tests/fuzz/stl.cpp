/*
 * Reads arbitrary bytes as an STL mesh, from a stream and from a file. ReadMesh wraps each
 * reading: an accepted mesh must be consistent, and a refused one must leave its target as it was.
 * The file is read with and without its own normals, and in both cases merging vertices while
 * reading must give the same mesh as welding them afterwards.
 */
#include <cadcam/mesh/welding.h>
#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/core/vxException.h>
#include <misc/files/vxStdInputStream.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <sstream>

#include <stdio.h>

namespace
{

using Translator = cadcam::vxTSTLTranslator<>;
using Mesh = Translator::Mesh;

void Require(bool condition)
{
    if (!condition)
        std::abort();
}

void CheckMesh(const Mesh& mesh)
{
    // An index equal to the number of points is already out of range: with three points, only 0 to
    // 2 pass.
    for (const Mesh::Triangle& triangle : mesh.GetTriangles())
        for (const std::uint32_t point : triangle.points)
            Require(point < mesh.GetPoints().size());
    for (const Mesh::Point& point : mesh.GetPoints())
        Require(std::isfinite(point.x) && std::isfinite(point.y) && std::isfinite(point.z));
    // Made from the points and triangles alone, as a reference for the bounding box that the
    // reading left in the mesh.
    const Mesh withoutBox(mesh.GetPoints(), mesh.GetTriangles(), Mesh::Units::Metric);
    Require(mesh.GetBoundingBox() == withoutBox.GetBoundingBox());
}

/// Without the face normals: between huge coordinates they are no numbers, which nothing equals.
bool AreSame(const Mesh& left, const Mesh& right)
{
    const auto getPoints = [](const Mesh::Triangle& triangle) { return triangle.points; };
    // Points and indices are compared in order, so both ways of merging must also number the
    // points alike.
    return left.GetPoints() == right.GetPoints() &&
           std::ranges::equal(left.GetTriangles(), right.GetTriangles(), {}, getPoints, getPoints);
}

/// A mesh with one triangle, which stays when the reading fails.
template <class Read>
Mesh ReadMesh(Read read)
{
    const Mesh before(
        {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, {{.points = {0, 1, 2}, .normal = {0, 0, 1}}}, Mesh::Units::Metric);
    Mesh mesh = before;
    try
    {
        read(mesh);
        CheckMesh(mesh);
    }
    catch (const misc::vxException&)
    {
        // A reading may fail halfway through, and even then no part of the new mesh may show.
        Require(mesh == before);
    }
    return mesh;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    std::istringstream source(std::string(reinterpret_cast<const char*>(data), size));
    misc::vxStdInputStream stream(&source);
    cadcam::vxSTLColorInfo colors;
    ReadMesh([&](Mesh& mesh) { Translator::ReadBinarySTL(stream, mesh, colors); });

    const std::unique_ptr<FILE, int (*)(FILE*)> file(tmpfile(), fclose);
    // Flushed because the reader opens the file by its path and would miss what is still in the
    // buffer of stdio.
    Require(file && fwrite(data, 1, size, file.get()) == size && fflush(file.get()) == 0);
    // Valid only while the file is open, which the unique_ptr ensures up to the end of the
    // function.
    const misc::vxFileName name("/proc/self/fd/" + std::to_string(fileno(file.get())), false);
    for (const bool useFileNormals : {false, true})
    {
        const auto readFile = [&](bool mergeVertices)
        {
            return ReadMesh([&](Mesh& mesh)
                            { Translator::ReadSTLFile(name, mesh, colors, useFileNormals, mergeVertices); });
        };
        Mesh welded = readFile(false);
        cadcam::WeldMeshPoints(welded, welded.GetPrecision());
        // For a refused file both sides come from the one triangle of ReadMesh, so this also
        // notices when only one of the two readings fails.
        Require(AreSame(readFile(true), welded));
    }
    return 0;
}
