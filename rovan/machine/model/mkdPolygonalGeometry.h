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
    /// Shows another mesh, as the operations of a job do. The own one stays.
    void SetMesh(const Mesh& mesh);
    /// Gives the part a new shape: this mesh is its own from now on.
    void SetMesh(const Mesh& mesh, const misc::vxstring& fileName);

    /// The shape of the part, as its file has it, whatever it shows.
    [[nodiscard]] const Mesh& GetOwnMesh() const noexcept { return m_keptMesh ? m_keptMesh : m_ownMesh; }
    [[nodiscard]] bool IsShowingOwnMesh() const noexcept { return m_mesh == m_ownMesh; }

    /// Shows the own mesh again. The part then stands in the units of that.
    void ShowOwnMesh();

    /// Lets the own mesh stay as it is when it is converted. To be called on all who share it before that.
    void KeepOwnMesh();

    /// The mesh file as the machine definition names it; may be empty.
    [[nodiscard]] const misc::vxstring& GetGeometryFileName() const noexcept { return m_fileName; }

    /// Whether the own mesh has been converted since, so that the file holds it in other units.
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
    void ConvertOwnMesh(Units newUnits);

    Mesh m_mesh;
    Mesh m_ownMesh;  ///< in the units of the machine
    Mesh m_keptMesh; ///< the same in the units of the file; never changed, null until needed
    misc::vxstring m_fileName;
    bool m_isFileOutdated = false;
    std::optional<cadcam::vxSTLColorInfo> m_stlColors;
    std::vector<std::uint64_t> m_attachedValues;
};

} // namespace rovan
