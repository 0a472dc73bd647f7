/*
 * Keeps equal meshes from being stored twice: on writing by finding an equal one under its hash,
 * on reading by sharing one converted copy of each source mesh.
 */
#include <cadcam/streams/MeshTables.h>

#include <algorithm>

namespace cadcam
{
namespace
{

/// Of a few triangles: enough to tell different meshes apart, nearly always.
template <class T>
std::size_t GetMeshHash(const vxTMesh<T>& mesh)
{
    constexpr std::size_t Samples = 16;
    const std::size_t count = mesh.GetNumberOfTriangles();
    std::size_t hash = count;
    // The step is at least 1 and grows with the mesh, so at most 16 triangles are taken. With 100
    // triangles it is 7, which takes the 15 from 0 to 98.
    for (std::size_t index = 0; index < count; index += count / Samples + 1)
        for (const std::uint32_t corner : mesh.GetTriangles()[index].points)
            for (const auto axis : Axes<vxTPoint3d<T>>)
                hash = 31 * hash + std::hash<T>()(mesh.GetPoints()[corner].*axis); // the same for 0 and -0
    return hash;
}

} // namespace

template <class T>
WrittenMeshes::Entry WrittenMeshes::Add(const vxTMesh<T>& mesh)
{
    auto& table = std::get<Table<T>>(m_tables);
    const std::size_t hash = GetMeshHash(mesh);
    const auto [first, last] = table.equal_range(hash);
    // Different meshes may have the same hash, so the comparison decides.
    const auto known = std::find_if(first, last, [&](const auto& entry) { return entry.second.mesh == mesh; });
    if (known != last)
        return {known->second.number, false};
    // Both tables draw on one counter, so a float mesh and a double one never get the same number.
    table.emplace(hash, Written<T>{mesh, ++m_lastNumber});
    return {m_lastNumber, true};
}

template WrittenMeshes::Entry WrittenMeshes::Add(const vxTMesh<float>&);
template WrittenMeshes::Entry WrittenMeshes::Add(const vxTMesh<double>&);

ReadMeshes::Mesh ReadMeshes::GetInUnits(const Mesh& mesh, measures::vxMeasurable::Units units)
{
    if (mesh->GetUnits() == units)
        return mesh;
    if (const auto known = m_converted.find(mesh); known != m_converted.end())
        return known->second;
    // Converts a copy, since others may still use the source in its own units.
    auto converted = misc::MakeAutoPointer<vxTMesh<double>>(*mesh);
    converted->SetUnits(units);
    m_converted.emplace(mesh, converted);
    return converted;
}

} // namespace cadcam
