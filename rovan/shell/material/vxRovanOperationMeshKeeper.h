#pragma once

#include <rovan/shell/collision/vxRovanShellCollisionControl.h>
#include <rovan/shell/material/SweptParts.h>

#include <map>
#include <optional>
#include <set>
#include <span>

/// Parts can look otherwise in some operations: as these bring them, or as bodies that turn with a spindle. This gives
/// them those meshes, and later their own ones again.
///
/// It does nothing while nobody hears of the simulation: parts keep the meshes of the last operation then, and it goes
/// on from there.
class vxRovanOperationMeshKeeper
{
public:
    using Object = rovan::mkdKinematicObject;
    using Operation = shell::Core::Operation;
    using Part = misc::vxAutoPointer<rovan::mkdPolygonalGeometry>;
    using Mesh = rovan::mkdPolygonalGeometry::Mesh;

    /// What a part shows in an operation, and what it showed before.
    struct Override
    {
        Part part;
        Mesh before;
        Mesh mesh;                         ///< null between two visits to the operation, when the part turns there
        Mesh standing;                     ///< from which the mesh was swept; null when the part doesn't turn
        std::vector<TurningAxis> way = {}; ///< of a part that moves on its spindle, since the last look for contacts
    };

    vxRovanOperationMeshKeeper(shell::Core& core, shell::View& view, vxRovanShellCollisionControl& collisions)
        : m_core(core), m_view(view), m_collisions(collisions)
    {
        view.SetTurningSpindles([this] { return FindTurningSpindles(); });
    }

    // A change of operation, in this order

    /// The operation is current; takes the meshes that it brings.
    void Activate(const Operation& operation);
    /// Lets what turns with its spindles be seen, and checked, as the bodies that it sweeps.
    void BuildSpindleGraphics(const Operation& operation);
    /// Tells the picture and the checks of all parts whose meshes have changed since the last call.
    void NotifyChangedObjects();

    /// Jaws that turn may have moved on their spindle: sweeps them anew, with all of their way since the last look for
    /// contacts, and tells of that. Call it when the machine stands.
    void UpdateTurningParts();
    /// Contacts have been looked for: leaves only what turns here.
    void SettleTurningParts();
    /// What the part looks like when it doesn't turn.
    [[nodiscard]] Mesh GetStandingMesh(const rovan::mkdPolygonalGeometry& part) const;

    /// From now on the target has the mesh that the source has, also in later operations.
    /// @param source empty for no mesh
    void ReplaceObjectMeshByName(const misc::vxstring& source, const misc::vxstring& target);
    /// Gives a part a mesh that has nothing to do with operations, and tells of it at once.
    void SetMesh(const Part& part, const Mesh& mesh);
    /// The same for what is left of a stock, until the simulation starts again or the programme goes.
    void ShowCutStock(const Part& part, const Mesh& mesh);
    /// What the stock looked like before that; what it shows when there was no such call.
    [[nodiscard]] Mesh GetUncutMesh(const rovan::mkdPolygonalGeometry& stock) const;
    void ShowUncutStock(const Part& part);
    /// Somebody else has changed the mesh.
    void ObjectMeshChanged(const Object& object);

    /// Parts get their own meshes back.
    /// @param keepsWorkpieces leaves them and the stocks as they look now
    void Forget(bool keepsWorkpieces);
    /// The simulation starts again. Before the jump to the first move.
    void Rewind();

private:
    using Overrides = std::map<std::size_t, std::vector<Override>>; ///< by the index of the operation

    [[nodiscard]] std::vector<rovan::TurningSpindle> FindTurningSpindles() const;
    [[nodiscard]] bool IsHeard() const { return !m_core.dispatcher.GetActiveLevel()->empty(); }
    void Show(const Part& part, const Mesh& mesh);
    void Replace(std::size_t operation, const Part& part, const Mesh& mesh, const Mesh& standing = {});
    [[nodiscard]] Mesh SweepAgain(const Override& change);
    void CarryReplacementsForward(std::size_t operation);
    [[nodiscard]] std::vector<misc::vxstring> FindTurningNames(const Operation& operation) const;
    void PrepareNextOperations(const Operation& operation);
    void ShowTurning(const Operation& operation, const misc::vxstring& name);
    void SettleAxesBelowSpindle(const Object& part);
    void Undo(bool keepsWorkpieces);
    void RestoreStocks();
    void ForgetOperations();

    shell::Core& m_core;
    shell::View& m_view;
    vxRovanShellCollisionControl& m_collisions;

    Overrides m_overrides;
    Overrides m_replacements;                       ///< those by name, which later operations take over
    std::set<std::size_t> m_turning;                ///< operations whose overrides hold what their spindles turn
    std::optional<std::size_t> m_active;            ///< the operation whose meshes are shown
    std::vector<Override> m_untold;                 ///< what has changed; the new mesh doesn't count here
    std::vector<std::pair<Part, Mesh>> m_cutStocks; ///< with what they showed before
    shell::SweptParts m_sweptParts;
};
