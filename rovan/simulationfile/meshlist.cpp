/*
 * Lists named meshes for both directions. Writing uses the current form only, while reading also
 * understands streams before version 789, whose meshes hold doubles and are converted to floats.
 */
#include <rovan/simulationfile/meshlist.h>

#include <cadcam/streams/meshrecords.h>

void ListMesh(cadcam::RecordWriter& writer, const NamedMesh& mesh)
{
    writer(mesh);
}

void ListMesh(cadcam::RecordReader& reader, NamedMesh& mesh)
{
    if (reader.IsSince(789))
    {
        reader(mesh);
        return;
    }
    reader(mesh.first);
    reader.Drop<std::int32_t>(118, 788); // the units, which the mesh tells once more
    mesh.second = cadcam::ReadDoubleMeshAsFloat(reader);
}

void ListMeshes(cadcam::RecordWriter& writer, const vxRovanSimulation::NamedMeshes& meshes)
{
    writer(meshes);
}

void ListMeshes(cadcam::RecordReader& reader, vxRovanSimulation::NamedMeshes& meshes)
{
    meshes.clear();
    // Read one by one, because each mesh has to pass through ListMesh for its older forms.
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
        ListMesh(reader, meshes.emplace_back());
}
