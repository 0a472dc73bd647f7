/*
 * Writes and reads triangle meshes, each in full only where its number first appears. Write gets
 * the number from the writer's table and adds the content for a new mesh; Read looks the number up
 * in its own table and reads the content when it isn't there. ListMesh keeps the order of the
 * content for both directions. ReadMesh checks the indices before a mesh gets them, and leaves
 * versions before 101 to ReadLooseTriangles.
 */
#include <cadcam/streams/meshrecords.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/posted/codes.h>

#include <limits>

namespace cadcam
{

template <class T>
concept TriangleRecord = Record<T, MeshTriangle<float>> || Record<T, MeshTriangle<double>>;

/// Files have the corners as sizes.
static void ListFields(auto& archive, TriangleRecord auto& triangle)
{
    const auto getNumber = [](std::uint32_t index) { return std::size_t{index}; };
    const auto setNumber = [](std::uint32_t& index, std::size_t number)
    {
        // Refuses larger numbers instead of cutting them off: 4294967296 would become 0, which
        // CheckIndices would accept as a corner.
        if (number > std::numeric_limits<std::uint32_t>::max())
            throw vxcadcamException(codes::IndexOutOfBounds);
        index = static_cast<std::uint32_t>(number);
    };
    for (auto& corner : triangle.points)
        archive(Property(corner, getNumber, setNumber));
    archive(triangle.normal);
    for (auto& normal : triangle.normals)
        archive.Since(961, normal);
}

namespace
{

/// What a mesh consists of, in the order of the file.
void ListMesh(auto& archive, auto& units, auto& points, auto& triangles, auto& normals)
{
    // Versions 101 to 111 have no units, so the reader's starting value, metric, remains.
    archive.Since(112, units);
    archive(points, triangles);
    archive.Since(961, normals);
}

/// Corners may lack their normals, which most meshes do without, but not their points.
template <class T>
void CheckIndices(std::vector<MeshTriangle<T>>& triangles, std::size_t pointCount, std::size_t normalCount)
{
    for (MeshTriangle<T>& triangle : triangles)
    {
        // With 4 points the corners 0 to 3 are valid and 4 throws. With 3 normals an index of 3 or
        // -2 becomes NoNormal. Files before version 961 have no normals at all, so the count is 0
        // and each corner ends up without one.
        for (const std::uint32_t corner : triangle.points)
            if (corner >= pointCount)
                throw vxcadcamException(codes::IndexOutOfBounds);
        for (std::int32_t& normal : triangle.normals)
            if (normal < 0 || static_cast<std::size_t>(normal) >= normalCount)
                normal = MeshTriangle<T>::NoNormal;
    }
}

/// Versions up to 100 have each triangle with its corners, and those up to 9 no normals.
template <class T>
misc::vxAutoPointer<vxTMesh<T>> ReadLooseTriangles(RecordReader& reader)
{
    using Point = vxTPoint3d<T>;
    // Decides two things: the type of the count, which is an unsigned before version 10, and
    // whether a normal follows the corners.
    const bool hasNormals = reader.IsSince(10);
    vxContainerMeshDefines<T> triangles(vxTMesh<T>::DefaultPrecision);
    for (std::size_t missing = hasNormals ? reader.Take<std::size_t>() : reader.Take<unsigned>(); missing > 0;
         --missing)
    {
        // Taken one by one into names, because the order of evaluation among arguments isn't fixed
        // and the corners could change places.
        const auto a = reader.Take<Point>();
        const auto b = reader.Take<Point>();
        const auto c = reader.Take<Point>();
        if (hasNormals)
            triangles.AddTriangle(a, b, c, reader.Take<Point>());
        else
            triangles.AddTriangle(a, b, c);
    }
    // These files don't name their units.
    auto mesh = misc::MakeAutoPointer<vxTMesh<T>>(measures::vxUnitsFactory::Metric);
    mesh->SetWelded(triangles);
    return mesh;
}

template <class T>
misc::vxAutoPointer<vxTMesh<T>> ReadMesh(RecordReader& reader)
{
    if (!reader.IsSince(101))
        return ReadLooseTriangles<T>(reader);

    auto units = measures::vxUnitsFactory::Metric;
    std::vector<vxTPoint3d<T>> points;
    std::vector<MeshTriangle<T>> triangles;
    std::vector<vxTPoint3d<T>> normals;
    ListMesh(reader, units, points, triangles, normals);
    // Has to come before Replace, since the vectors are moved away there and their sizes are
    // needed here.
    CheckIndices(triangles, points.size(), normals.size());
    auto mesh = misc::MakeAutoPointer<vxTMesh<T>>(units);
    mesh->Replace(std::move(points), std::move(triangles), std::move(normals));
    return mesh;
}

} // namespace

template <class T>
void Write(RecordWriter& writer, const vxTMesh<T>& mesh)
{
    const auto [number, isNew] = writer.GetMeshes().Add(mesh);
    writer(number);
    if (!isNew)
        return;
    // ListMesh takes references to which a temporary wouldn't bind, so the units need a name.
    const auto units = mesh.GetUnits();
    ListMesh(writer, units, mesh.GetPoints(), mesh.GetTriangles(), mesh.GetNormals());
}

template <class T>
void Write(RecordWriter& writer, const misc::vxAutoPointer<vxTMesh<T>>& mesh)
{
    if (mesh)
        Write(writer, *mesh);
    else
        writer(std::int64_t{0});
}

template <class T>
void Read(RecordReader& reader, misc::vxAutoPointer<vxTMesh<T>>& mesh)
{
    // Without numbers the content follows directly, so nothing is shared and the pointer is never
    // empty.
    if (!reader.IsSinceButNot921(789)) // which brought the numbers
    {
        mesh = ReadMesh<T>(reader);
        return;
    }
    const std::int64_t number = reader.GetBasicReader().ReadInt64();
    if (number == 0)
    {
        mesh = {};
        return;
    }
    auto& meshes = reader.GetMeshes().GetTable<T>();
    const auto known = meshes.find(number);
    // ReadMesh runs before emplace does, so a mesh that can't be read leaves no entry behind. A
    // known number has no content after it, and reading on there would take values of the next
    // field.
    mesh = known != meshes.end() ? known->second : meshes.emplace(number, ReadMesh<T>(reader)).first->second;
}

misc::vxAutoPointer<vxTMesh<float>> ReadDoubleMeshAsFloat(RecordReader& reader)
{
    // Read in full precision first, as that is how the file has it. An empty pointer stays empty,
    // and each call makes a float mesh of its own, even from a double mesh that is shared.
    const auto exact = reader.Take<misc::vxAutoPointer<vxTMesh<double>>>();
    if (!exact)
        return {};
    auto mesh = misc::MakeAutoPointer<vxTMesh<float>>(exact->GetUnits());
    exact->CopyInto(*mesh);
    return mesh;
}

template void Write(RecordWriter&, const vxTMesh<float>&);
template void Write(RecordWriter&, const vxTMesh<double>&);
template void Write(RecordWriter&, const misc::vxAutoPointer<vxTMesh<float>>&);
template void Write(RecordWriter&, const misc::vxAutoPointer<vxTMesh<double>>&);
template void Read(RecordReader&, misc::vxAutoPointer<vxTMesh<float>>&);
template void Read(RecordReader&, misc::vxAutoPointer<vxTMesh<double>>&);

} // namespace cadcam
