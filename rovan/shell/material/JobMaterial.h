#pragma once

#include <rovan/clif/vxCLIFCloneCommand.h>
#include <rovan/operations/input/vxRovanSimulation.h>
#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>

class vxIProgressDialogHandler;

namespace shell
{

/// The workpieces, stocks and fixtures that the host has brought along with a job.
class JobMaterial
{
public:
    using NamedMeshes = vxRovanSimulation::NamedMeshes;

    struct Meshes
    {
        const NamedMeshes& workpieces;
        const NamedMeshes& stocks;
        const NamedMeshes& fixtures;
    };

    JobMaterial(Core& core, View& view, vxRovanShellCollisionControl& collisions)
        : m_core(core), m_view(view), m_collisions(collisions)
    {
    }

    /// Gives the parts of the machine these meshes. What has no place in it is left out, and told in the log.
    /// @param progress may be null
    void LoadMaterial(const Meshes& meshes, vxIProgressDialogHandler* progress);

    /// Gives parts the meshes of others, as the command says.
    void ApplyCloneCommand(const vxCLIFCloneCommand& command);

    // In the order in which they came

    [[nodiscard]] const std::vector<misc::vxstring>& GetStocks() const noexcept { return m_stocks; }
    [[nodiscard]] const NamedMeshes& GetWorkpieces() const noexcept { return m_workpieces; }
    [[nodiscard]] const NamedMeshes& GetFixtures() const noexcept { return m_fixtures; }

    /// Whether stocks outlive the next load.
    [[nodiscard]] bool KeepsMaterial() const noexcept { return m_keepsMaterial; }
    void SetKeepMaterialOnLoad(bool keeps);

    /// The programme has gone.
    void Forget();

private:
    Core& m_core;
    View& m_view;
    vxRovanShellCollisionControl& m_collisions;
    std::vector<misc::vxstring> m_stocks;
    NamedMeshes m_workpieces;
    NamedMeshes m_fixtures;
    bool m_keepsMaterial = false;
};

} // namespace shell
