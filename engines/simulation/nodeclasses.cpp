/*
 * Works out where a shape lies in the machine, and joins several meshes into the single one that a
 * node keeps.
 */
#include <engines/simulation/nodeclasses.h>

namespace demsa
{

cadcam::vx3dBoundingBox<float> vxGeometryNode::GetGlobalBoundingBox() const
{
    const Mesh shape = Read().GetShape();
    if (!shape || shape->GetNumberOfTriangles() == 0)
        return {};
    cadcam::vx3dBoundingBox<float> box = shape->GetBoundingBox();
    box.Transform(GetGlobalMatrix());
    return box;
}

void vxMachineGeometryNode::SetMeshes(const std::vector<Mesh>& meshes) const
{
    Mesh mesh = meshes.empty() ? Mesh() : meshes.front();
    // Append changes its target, so the first mesh is copied and the caller's own stays as it was.
    if (meshes.size() > 1)
        mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*mesh);
    for (std::size_t index = 1; index < meshes.size(); ++index)
        mesh->Append(*meshes[index]);
    Reshape([&](Node& node) { node.mesh = mesh; });
}

} // namespace demsa
