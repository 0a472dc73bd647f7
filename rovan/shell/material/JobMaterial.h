#pragma once

#include <rovan/clif/vxCLIFCloneCommand.h>
#include <rovan/operations/input/vxRovanSimulation.h>
#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>

#include <set>

class vxIProgressDialogHandler;

namespace shell
{

/// The workpieces, stocks and fixtures that the host has brought along with a job. The machine shows them until it gets
/// others, also when the job has gone: hosts load other operations for the same parts.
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

    JobMaterial(Core& core, View& view, vxRovanOperationMeshKeeper& meshes)
        : m_core(core), m_view(view), m_meshes(meshes)
    {
    }

    /// Gives the parts of the machine these meshes, and those of magazines. Names that it doesn't have are left out, of
    /// which DescribeMissingParts tells.
    /// Fixtures that are none are named in the log.
    /// @param progress may be null
    /// @throws misc::vxException for a workpiece or stock that is something else
    void LoadMaterial(const Meshes& meshes, vxIProgressDialogHandler* progress);

    /// Gives a part the mesh of another, or all parts on a workpiece transform those of their kind on another one.
    /// Tells the user why it can't. The parts get their own meshes back when the programme goes.
    void ApplyCloneCommand(const vxCLIFCloneCommand& command);

    /// The mesh that the host has brought for a part, be it with an earlier job; null for one that shows its own.
    [[nodiscard]] vxRovanOperationMeshKeeper::Mesh FindBrought(const rovan::mkdPolygonalGeometry& part) const;

    /// The parts whose meshes, as the host has them, are in other units than the machine now.
    [[nodiscard]] std::set<misc::vxstring> FindPartsOfOtherUnits() const;

    /// Whether workpieces and stocks outlive the next load.
    [[nodiscard]] bool KeepsMaterial() const noexcept { return m_keepsMaterial; }
    void SetKeepMaterialOnLoad(bool keeps);

    /// The programme has gone.
    void Forget();

private:
    using Part = vxRovanOperationMeshKeeper::Part;
    using Mesh = vxRovanOperationMeshKeeper::Mesh;

    void Give(const Part& part, const Mesh& mesh);
    void LoadWorkpiece(const misc::vxstring& name, const Mesh& mesh);
    void LoadStock(const misc::vxstring& name, const Mesh& mesh);
    void LoadFixture(const misc::vxstring& name, const Mesh& mesh);
    void LoadIntoMagazines(const misc::vxstring& name, const Mesh& mesh);
    void TakeClonesBack();

    Core& m_core;
    View& m_view;
    vxRovanOperationMeshKeeper& m_meshes;
    std::vector<std::pair<Part, Mesh>> m_brought; ///< as the host has them
    std::vector<std::pair<Part, Mesh>> m_cloned;  ///< with what they showed before
    bool m_keepsMaterial = false;
};

} // namespace shell
