/*
 * Looks a mesh up by the stamps of its lists and the way it is rounded, and makes it when no
 * object holds it any more. Only weak pointers are kept, so the callers decide how long a mesh
 * lives.
 */
#include <mmedia/drawing/GlMeshes.h>

using namespace mmedia;

std::shared_ptr<const GlMesh> GlMeshes::Get(const Mesh& mesh, double smoothingAngle, bool withEdges)
{
    const bool isSmooth = smoothingAngle > 0.0001 && smoothingAngle < 60;
    const Key key{mesh.GetPointList().GetStamp(),
                  mesh.GetTriangleList().GetStamp(),
                  mesh.GetNormalList().GetStamp(),
                  isSmooth ? smoothingAngle : 0,
                  isSmooth && withEdges};
    if (const auto known = m_meshes.find(key); known != m_meshes.end())
        if (auto shared = known->second.lock())
            return shared;

    std::shared_ptr<const GlMesh> fresh =
        isSmooth ? std::make_shared<GlMesh>(MakeSmoothBuffers(mesh, smoothingAngle, withEdges), GlMesh::Sides::Alike)
                 : std::make_shared<GlMesh>(MakeFlatBuffers(mesh), GlMesh::Sides::AsMaterial);
    if (m_meshes.size() >= m_tolerated)
    {
        std::erase_if(m_meshes, [](const auto& each) { return each.second.expired(); });
        // With 5 entries left, the next search for expired ones waits until there are 11.
        m_tolerated = 2 * m_meshes.size() + 1;
    }
    // A stamp of 0 can't tell a changed list from the former one, so such a mesh isn't shared.
    const bool canChangeUnnoticed = key.points == 0 || key.triangles == 0 || key.normals == 0;
    if (!canChangeUnnoticed)
        m_meshes.insert_or_assign(key, fresh);
    return fresh;
}
