#include <rovan/simulationfile/meshlist.h>

#include <cadcam/streams/meshrecords.h>

void ListMeshes(cadcam::RecordWriter& writer, const vxRovanSimulation::NamedMeshes& meshes)
{
    writer(meshes);
}

void ListMeshes(cadcam::RecordReader& reader, vxRovanSimulation::NamedMeshes& meshes)
{
    if (reader.IsSince(789))
    {
        reader(meshes);
        return;
    }
    meshes.clear();
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
    {
        const auto name = reader.Take<misc::vxstring>();
        reader.Drop<std::int32_t>(118, 788); // the units, which the mesh tells once more
        meshes.emplace_back(name, cadcam::ReadDoubleMeshAsFloat(reader));
    }
}
