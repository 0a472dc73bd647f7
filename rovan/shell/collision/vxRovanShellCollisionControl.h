#pragma once

#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/settings/vxRovanProximityDetectionParameters.h>
#include <rovan/shell/core/Scope.h>
#include <rovan/shell/view/View.h>

#include <set>

/// Looks for contacts and near misses when the machine has moved, and tells the handlers.
class vxRovanShellCollisionControl
{
public:
    using Object = rovan::mkdKinematicObject;
    using Mountings = vxRovanCADCAMInputOperation::Mountings;
    using Names = std::vector<misc::vxstring>;

    vxRovanShellCollisionControl(shell::Core& core, shell::View& view,
                                 const vxRovanCollisionDetectionParameters& parameters, bool detectsProximity,
                                 const vxRovanProximityDetectionParameters& safetyDistances);
    ~vxRovanShellCollisionControl();

    // What the host wants

    [[nodiscard]] const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const noexcept;
    void SetCollisionDetectionParameters(const vxRovanCollisionDetectionParameters& parameters);
    [[nodiscard]] bool IsProximityDetectionEnabled() const noexcept;
    void SetProximityDetectionEnabled(bool isEnabled);
    [[nodiscard]] const vxRovanProximityDetectionParameters& GetToolPartsSafetyDistances() const noexcept;
    void SetToolPartsSafetyDistances(const vxRovanProximityDetectionParameters& distances);

    [[nodiscard]] bool IsCollisionControlEnabled() const noexcept;
    /// What lies between is made up for: all objects and pairs are there again.
    /// @param rechecks looks at the machine as it stands
    void SetCollisionControlEnabled(bool isEnabled, bool rechecks = true);

    // Checks

    /// Whether anybody would hear of contacts, so that objects and pairs are kept at all.
    [[nodiscard]] bool IsCollisionCheckingActive() const;
    /// Whether moves are followed by checks. CollisionControlOff and vxRovanCollisionUpdateGuard are for those who
    /// switch that for a while.
    /// @param rechecks looks at once when they are
    /// @returns how it was before
    bool SetCollisionChecking(bool isOn, bool rechecks);
    /// After every move.
    void RecheckCollisions();

    // Objects. They hear of all, and take those that stand in pairs.

    void OnObjectAdded(const Object& object, const Object* parent);
    void OnObjectRemoved(const Object& object);
    void OnTransformChanged(const Object& object, const Object::Matrix& before, const Object::Matrix& now);
    /// It has another mesh or another tool.
    void RefreshObject(const misc::vxstring& name);
    /// For a time, the object touches nothing.
    void EnableObject(const misc::vxstring& name, bool isEnabled);
    void RenameObject(const misc::vxstring& oldName, const misc::vxstring& newName);

    // Pairs

    void AddMountingCollisionPairs(const Mountings& mountings);
    void RemoveMountingCollisionPairs(const Mountings& mountings);

    // Events

    /// See rovan::VerifiedSimulation.
    void ReportVerifierToolCollision(const opCollection::MovePlace& place, const misc::vxstring& toolName,
                                     const misc::vxstring& otherName, double completion, std::uint32_t flags);
    /// Takes back the colours of contacts.
    void RestoreHighlightedToolParts();

    // Machine and programme

    /// The machine is whole; its objects have been added before.
    void TakeMachine(const vxRovanMachineDefinitionHolder::Definition& machine);
    /// Keeps nothing of it, whether or not checks are on.
    void ForgetMachine();

    /// The programme has been loaded: tolerances follow its tools, and the verifier may be on or off.
    void TakeProgramme();
    /// Another operation is current.
    void OnOperationChanged();
    /// The programme has gone.
    void Forget();
    /// The simulation starts again.
    void Rewind();

private:
    shell::Core& m_core;
    shell::View& m_view;
    vxRovanCollisionDetectionParameters m_parameters;
    bool m_detectsProximity;
    vxRovanProximityDetectionParameters m_safetyDistances;
    bool m_followsMoves = true;
};

/// While it lives, moves are followed by no checks.
class [[nodiscard]] vxRovanCollisionUpdateGuard
{
public:
    /// @param rechecks looks at the machine as it stands in the end
    vxRovanCollisionUpdateGuard(vxRovanShellCollisionControl& collisions, bool rechecks)
        : m_scope(End{collisions, collisions.SetCollisionChecking(false, false), rechecks})
    {
    }

private:
    struct End
    {
        void operator()(bool isFailing) const { collisions.SetCollisionChecking(before, rechecks && !isFailing); }

        vxRovanShellCollisionControl& collisions;
        bool before;
        bool rechecks;
    };

    shell::Scope<End> m_scope;
};

namespace shell
{

/// While it lives, collision control is off.
[[nodiscard]] inline auto CollisionControlOff(vxRovanShellCollisionControl& collisions)
{
    const bool before = collisions.IsCollisionControlEnabled();
    collisions.SetCollisionControlEnabled(false);
    return Scope([&collisions, before](bool isFailing) { collisions.SetCollisionControlEnabled(before, !isFailing); });
}

} // namespace shell
