#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/solids/vxSolidDefinition.h>

namespace cadcam
{

/// A shape that comes as triangles. Copies share the mesh.
class ROVAN_API vxMeshSolidDefinition final : public vxSolidDefinition
{
public:
    using Mesh = misc::vxAutoPointer<vxTMesh<double>>;

    /// An empty mesh.
    explicit vxMeshSolidDefinition(Units units);
    explicit vxMeshSolidDefinition(const vxTMesh<double>& mesh);

    /// Equal units and equal meshes, or the same mesh.
    bool operator==(const vxMeshSolidDefinition& other) const;

    /// @throws misc::vxException "Accessing VX_NULL pointer" when SetMesh was given none
    [[nodiscard]] const vxTMesh<double>& GetMesh() const { return *m_mesh; }

    /// Shares the mesh, which is expected in this solid's units.
    void SetMesh(Mesh mesh) noexcept { m_mesh = std::move(mesh); }

    [[nodiscard]] SolidKind GetKind() const noexcept override { return SolidKind::Mesh; }
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox() const override { return m_mesh->GetBoundingBox(); }

private:
    void Scale(Units newUnits, const double& factor) override;

    Mesh m_mesh;
};

} // namespace cadcam
