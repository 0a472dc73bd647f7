#pragma once

#include <rovan/machine/model/mkdGeometry.h>

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/stl/vxSTLColorInfo.h>

#include <cstdint>
#include <optional>
#include <vector>

namespace rovan
{

/// A part of a machine whose shape is a mesh.
///
/// Constructors and copies share the mesh with others; a clone has its own, which costs memory only once one of the two
/// changes.
class ROVAN_API mkdPolygonalGeometry
    : public mkdKind<mkdPolygonalGeometry, mkdObjectType::PolygonalGeometry, mkdGeometry>
{
public:
    using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;

    mkdPolygonalGeometry(misc::vxstring name, Mesh mesh, misc::vxstring fileName, Units units);

    /// Null until there is one.
    [[nodiscard]] const Mesh& GetMesh() const noexcept { return m_mesh; }
    void SetMesh(const Mesh& mesh);
    void SetMesh(const Mesh& mesh, const misc::vxstring& fileName);

    /// The mesh file as the machine definition names it; may be empty.
    [[nodiscard]] const misc::vxstring& GetGeometryFileName() const noexcept { return m_fileName; }

    /// Whether the mesh has been converted since, so that the file holds it in other units.
    [[nodiscard]] bool IsFileOutdated() const noexcept { return m_isFileOutdated; }

    /// The colours in the file that the mesh comes from, to be written back with it.
    [[nodiscard]] const std::optional<cadcam::vxSTLColorInfo>& GetSTLColors() const noexcept { return m_stlColors; }
    void SetSTLColors(const std::optional<cadcam::vxSTLColorInfo>& colors) noexcept { m_stlColors = colors; }

    /// Numbers that go with the geometry wherever it is copied. They mean nothing to the machine.
    [[nodiscard]] const std::vector<std::uint64_t>& GetAttachedValues() const noexcept { return m_attachedValues; }
    void SetAttachedValues(std::vector<std::uint64_t> values) noexcept { m_attachedValues = std::move(values); }

protected:
    /// Converts the mesh, also for all others who share it.
    void Scale(Units newUnits, const double& factor) override;
    void BecomeIndependent(bool light) override;

    /// Another mesh has taken the place of the old one.
    virtual void OnMeshReplaced() {}

private:
    Mesh m_mesh;
    misc::vxstring m_fileName;
    bool m_isFileOutdated = false;
    std::optional<cadcam::vxSTLColorInfo> m_stlColors;
    std::vector<std::uint64_t> m_attachedValues;
};

} // namespace rovan
