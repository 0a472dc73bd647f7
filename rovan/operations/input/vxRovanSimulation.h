#pragma once

#include <rovan/operations/input/vxRovanOperationsProgramme.h>
#include <rovan/toolpath/data/vxToolPathGraphic.h>

/// A whole simulation in one piece: the job, what it is done on, and the way of its tools to be drawn.
///
/// Copies share meshes and toolpath. A simulation that was moved from keeps its toolpath and has no meshes.
class ROVAN_API vxRovanSimulation
{
public:
    using Operations = vxRovanOperationsProgramme::Operations;
    /// The meshes have their order. A name may come more than once.
    using NamedMeshes = std::vector<std::pair<misc::vxstring, misc::vxAutoPointer<cadcam::vxTMesh<float>>>>;
    using ToolpathGraphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;

    vxRovanSimulation() : vxRovanSimulation(vxRovanOperationsProgramme({})) {}
    /// Has an empty toolpath in millimetres.
    explicit vxRovanSimulation(const vxRovanOperationsProgramme& programme);
    /// @param toolpath may be empty
    vxRovanSimulation(const Operations& operations, const NamedMeshes& workpieces, const NamedMeshes& stocks,
                      const NamedMeshes& fixtures, const ToolpathGraphic& toolpath);

    [[nodiscard]] const vxRovanOperationsProgramme& GetOperationsProgramme() const noexcept { return m_programme; }
    void SetOperationsProgramme(const vxRovanOperationsProgramme& programme) { m_programme = programme; }
    [[nodiscard]] const Operations& GetOperations() const noexcept { return m_programme.GetOperations(); }
    /// All else in the programme stays.
    void SetOperations(const Operations& operations) { m_programme.SetOperations(operations); }

    [[nodiscard]] const NamedMeshes& GetWorkpieces() const noexcept { return m_workpieces; }
    void SetWorkpieces(const NamedMeshes& workpieces) { m_workpieces = workpieces; }
    [[nodiscard]] const NamedMeshes& GetStocks() const noexcept { return m_stocks; }
    void SetStocks(const NamedMeshes& stocks) { m_stocks = stocks; }
    [[nodiscard]] const NamedMeshes& GetFixtures() const noexcept { return m_fixtures; }
    void SetFixtures(const NamedMeshes& fixtures) { m_fixtures = fixtures; }

    [[nodiscard]] const ToolpathGraphic& GetToolpathGraphic() const noexcept { return m_toolpath; }
    void SetToolpathGraphic(const ToolpathGraphic& toolpath) { m_toolpath = toolpath; }

    /// Meshes must be the same objects; toolpaths are compared by what they are.
    bool operator==(const vxRovanSimulation& other) const;

private:
    vxRovanOperationsProgramme m_programme;
    misc::Given<NamedMeshes> m_workpieces;
    misc::Given<NamedMeshes> m_stocks;
    misc::Given<NamedMeshes> m_fixtures;
    misc::Kept<ToolpathGraphic> m_toolpath;
};
