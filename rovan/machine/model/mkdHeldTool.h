#pragma once

#include <rovan/machine/model/ToolPartDisplays.h>
#include <rovan/machine/model/mkdDynamicGeometry.h>

#include <cadcam/tools/base/vxTool.h>

#include <map>

namespace rovan
{

/// A place of the machine that holds a cutting tool. Its mesh is that of the whole tool, in the units of the machine.
class ROVAN_API mkdHeldTool final : public mkdKind<mkdHeldTool, mkdObjectType::HeldTool, mkdDynamicGeometry>,
                                    public ToolPartDisplays
{
public:
    using Tool = misc::vxAutoPointer<cadcam::vxTool>;
    using PartMeshes = std::map<std::int32_t, Mesh>;

    /// @param meshTolerance how far the mesh may run from round surfaces, in the units of the tool
    /// @param buildMesh else the mesh stays empty until another tool is mounted, and this one may be null
    mkdHeldTool(misc::vxstring name, Tool tool, double meshTolerance, misc::vxstring fileName,
                const Appearances& appearances, Units units, bool buildMesh, PartMeshes partMeshes = {});

    [[nodiscard]] const Tool& GetTool() const noexcept { return m_tool; }
    [[nodiscard]] const double& GetMeshTolerance() const noexcept { return m_meshTolerance; }

    /// Mounts another tool, which also ends an exclusion. The old one stays when the new one has no mesh.
    /// @param storeOnly for a machine that nobody sees: only the tool and the tolerance change, not the mesh
    void SetTool(const Tool& tool, double meshTolerance, const PartMeshes& partMeshes, bool storeOnly);

    /// Takes the tool out of the simulation until another one is mounted.
    void Exclude();
    [[nodiscard]] bool IsExcluded() const noexcept { return m_isExcluded; }

    /// What is shown and checked instead of the parts of the tool, as long as GetUsePartMeshes says so.
    [[nodiscard]] const PartMeshes& GetPartMeshes() const noexcept { return m_partMeshes; }
    [[nodiscard]] bool GetUsePartMeshes() const noexcept { return m_usesPartMeshes; }
    void SetUsePartMeshes(bool uses) noexcept { m_usesPartMeshes = uses; }

private:
    void BecomeIndependent(bool light) override;

    Tool m_tool;
    double m_meshTolerance;
    PartMeshes m_partMeshes;
    bool m_usesPartMeshes = false;
    bool m_isExcluded = false;
};

} // namespace rovan
