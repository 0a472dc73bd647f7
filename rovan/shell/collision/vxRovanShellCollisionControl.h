#pragma once

#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/shell/collision/CheckSwitches.h>
#include <rovan/shell/collision/CollisionPairs.h>
#include <rovan/shell/collision/Contacts.h>
#include <rovan/shell/collision/MachineWay.h>
#include <rovan/shell/core/Scope.h>

#include <misc/messages/vxWarningMessage.h>

#include <optional>

namespace misc
{
class Attempts;
}

/// Looks for contacts and near misses when the machine has moved, and tells the handlers.
///
/// Between two checks, the machine has gone its way when the simulation stands at the same move or at the next one;
/// else it has jumped, and only the place where it stands is looked at.
class vxRovanShellCollisionControl
{
public:
    using Object = rovan::mkdKinematicObject;
    using Names = std::vector<misc::vxstring>;

    vxRovanShellCollisionControl(shell::Core& core, shell::View& view,
                                 const vxRovanCollisionDetectionParameters& parameters, bool detectsProximity,
                                 const vxRovanProximityDetectionParameters& safetyDistances);
    ~vxRovanShellCollisionControl();

    // What the host wants

    [[nodiscard]] const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const noexcept
    {
        return m_parameters;
    }
    /// @throws misc::vxException when they switch checks on or off altogether, or change the distances of the
    /// interpolated mode. Then nothing changes.
    void SetCollisionDetectionParameters(const vxRovanCollisionDetectionParameters& parameters);
    /// Those of the interpolated mode, in the unit that the machine has now.
    [[nodiscard]] vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters GetStepsOnTheWay() const;

    [[nodiscard]] bool IsProximityDetectionEnabled() const noexcept { return m_detectsProximity; }
    [[nodiscard]] const vxRovanProximityDetectionParameters& GetToolPartsSafetyDistances() const noexcept
    {
        return m_safetyDistances;
    }

    /// How deep a contact may be before it is one. It follows the tools of the programme.
    [[nodiscard]] double GetCollisionDetectionTolerance() const { return m_plugin.GetCollisionDetectionTolerance(); }

    [[nodiscard]] bool IsCollisionControlEnabled() const noexcept { return m_switches.IsEnabled(); }
    /// Whether moves are followed by checks, by all that the host has switched.
    [[nodiscard]] bool ChecksMoves() const noexcept
    {
        return m_switches.AreOn() && m_parameters.IsCollisionControlEngineEnabled();
    }
    /// Objects and pairs are kept meanwhile. What the machine did until it is on again isn't looked at. This also
    /// begins with checks that the simulation was created without.
    void SetCollisionControlEnabled(bool isEnabled);

    // Checks

    /// Whether each part of a tool is reported by itself.
    [[nodiscard]] bool TellsOfComponents() const;
    /// Whether anybody hears of contacts.
    [[nodiscard]] bool IsCollisionCheckingActive() const;
    /// Whether the host wants moves to be followed by checks. It may change that within any notification, so the
    /// simulation itself never does: it holds checks back for a while.
    /// @param rechecks looks at once when they are
    /// @returns how it was before
    bool SetCollisionChecking(bool isOn, bool rechecks);
    /// To be called after every move.
    void RecheckCollisions() { Recheck(IsCheckDue()); }
    /// To be called before the host moves the machine itself. A run may have halted within a move, of which only the
    /// end is looked at.
    void LeaveProgramme();
    /// The host has moved the machine, and the programme still stands within its move.
    void StayInMove() noexcept;

    // For parts whose shape changes on the way

    /// Whether the next look goes along the way to here, and not only at this place.
    [[nodiscard]] bool IsFollowingWay() const;
    /// Whether contacts have been looked for since the machine came here.
    [[nodiscard]] bool HasLookedHere() const;
    /// See shell::MachineWay::Settle.
    void SettleAxis(const misc::vxstring& name) { m_way.Settle(name); }

    using Afterwards = shell::CheckSwitches::Afterwards;
    using Holds = shell::CheckSwitches::Holds;

    // Those that hold checks back call these in turn: vxRovanCollisionUpdateGuard does it.

    void HoldChecks(Afterwards afterwards) noexcept { m_switches.Hold(afterwards); }
    /// @param isFailing looks at nothing, for an exception passes
    void ReleaseChecks(Afterwards afterwards, bool isFailing);

    /// See shell::HostRequest.
    Holds ExchangeHolds(const Holds& holds) noexcept { return m_switches.Exchange(holds); }
    /// Whoever has held checks back until now: the machine goes on from here.
    void LookAfter(const Holds& holds);

    // Objects. They hear of all, and take those that stand in pairs.

    void OnObjectAdded(const Object& object, const Object* parent);
    void OnObjectRemoved(const Object& object);
    /// It has another mesh or another tool.
    void RefreshObject(const misc::vxstring& name);
    /// It has been painted over. If it collides, that is to be seen again.
    void RenewColours(const misc::vxstring& name) { m_colours.Renew(name); }
    /// An object that the host has switched off touches nothing.
    void EnableObject(const misc::vxstring& name, bool isEnabled) { m_plugin.EnableObject(name, isEnabled); }
    void RenameObject(const misc::vxstring& oldName, const misc::vxstring& newName);

    // Pairs, when the machine is edited: each object of the one group with each of the other

    void AddCollisionPairs(const Names& first, const Names& second);
    void RemoveCollisionPairs(const Names& first, const Names& second);

    // Events

    /// See rovan::VerifiedSimulation.
    void ReportVerifierToolCollision(const opCollection::MovePlace& place, const misc::vxstring& toolName,
                                     const misc::vxstring& otherName, double completion, std::uint32_t flags);
    /// Others that touch what the first one touches, by its name, since they show parts of it.
    void SetStandIns(std::map<misc::vxstring, Names> standIns) { m_contacts.SetStandIns(std::move(standIns)); }

    // Machine and programme

    /// The machine is whole; its objects have been added before.
    void TakeMachine(const vxRovanMachineDefinitionHolder::Definition& machine);
    /// The same machine is checked otherwise, maybe within a move: its end still looks at all of that.
    void RenewPairs();
    /// Keeps nothing of it, whether or not checks are on.
    void ForgetMachine();

    /// The programme has been loaded: tolerances follow its tools, and the verifier may be on or off.
    void TakeProgramme();
    /// The programme has gone.
    void Forget();
    /// The simulation starts again.
    void Rewind();

private:
    using Parameters = vxRovanCollisionDetectionParameters;

    /// Where the simulation stood.
    struct Place
    {
        std::weak_ptr<const shell::Programme> programme;
        std::uint32_t nciNr = 0;
        double completion = 1;
        bool isAside = false; ///< the machine stood elsewhere than the programme says
    };

    void TakeBackColours();
    void Recheck(bool isDue);
    void LookAtStep();
    [[nodiscard]] bool IsCheckDue() const;
    [[nodiscard]] bool HasGoneOn() const;
    [[nodiscard]] bool LeadsToOperation() const;
    /// Takes errors of checks on the way.
    void FollowMachine(misc::Attempts& attempts);
    void Jump();
    void LeaveWayOut();
    [[nodiscard]] bool IsAside() const;
    void RememberPlace();
    [[nodiscard]] shell::MachineWay::AxesOnTheWay GetProgrammedWay() const;
    void CheckCollisions(bool isFresh);
    void MakeRoomInStocks();
    void AskEngine();
    [[nodiscard]] std::set<misc::vxstring> FindPhantomObjects() const;
    [[nodiscard]] std::set<misc::vxstring> FindChangedTools() const;
    [[nodiscard]] std::set<misc::vxstring> FindToolsWithoutWay(misc::Attempts& attempts);
    [[nodiscard]] bool TurnsWidely() const;
    void WarnOf(Names& known, Names found, const misc::vxstring& start, const misc::vxstring& end);
    void WarnOfHiddenInsides();
    void WarnOfRefusedShapes();
    void WarnOnLargeRotaryStep();
    std::optional<misc::vxWarningMessage> UpdateTolerance();
    void UpdateStockCheckers();

    class Collector;

    shell::Core& m_core;
    shell::View& m_view;
    Parameters m_parameters;
    const bool m_detectsProximity;
    const vxRovanProximityDetectionParameters m_safetyDistances;
    shell::CheckSwitches m_switches;
    bool m_looksAgain = false;     ///< after checks were held back
    bool m_hasMissedSteps = false; ///< since the last place, for checks were off or held back
    bool m_hasMachine = false;
    measures::vxMeasurable::Units m_units = measures::vxUnitsFactory::Metric; ///< of the machine, when it was taken

    vxRovanCollisionCheckPlugin m_plugin;
    const misc::vxAutoPointer<Collector> m_collector;
    shell::CollisionPairs m_pairs;
    shell::MachineWay m_way;
    shell::CollisionColours m_colours;
    shell::Contacts m_contacts;
    std::size_t m_checkCount = 0;
    Place m_lastPlace;            ///< from which the way leads to the next check
    Names m_openObjects;          ///< of which the user has been told
    Names m_refusedObjects;       ///< the same
    std::uint32_t m_warnedAt = 0; ///< the NCI number of the last turn of which the user was warned
};

/// While it lives, moves are followed by no checks.
class [[nodiscard]] vxRovanCollisionUpdateGuard
{
public:
    using Afterwards = vxRovanShellCollisionControl::Afterwards;

    vxRovanCollisionUpdateGuard(vxRovanShellCollisionControl& collisions, Afterwards afterwards)
        : m_scope(End{collisions, afterwards})
    {
        collisions.HoldChecks(afterwards);
    }
    /// @param rechecks looks at the machine as it stands in the end
    vxRovanCollisionUpdateGuard(vxRovanShellCollisionControl& collisions, bool rechecks)
        : vxRovanCollisionUpdateGuard(collisions, rechecks ? Afterwards::Look : Afterwards::Jump)
    {
    }

private:
    struct End
    {
        void operator()(bool isFailing) const { collisions.ReleaseChecks(afterwards, isFailing); }

        vxRovanShellCollisionControl& collisions;
        Afterwards afterwards;
    };

    shell::Scope<End> m_scope;
};

namespace shell
{

/// While it lives, collision control is off.
[[nodiscard]] inline auto CollisionControlOff(vxRovanShellCollisionControl& collisions)
{
    return vxRovanCollisionUpdateGuard(collisions, vxRovanCollisionUpdateGuard::Afterwards::Begin);
}

/// What the host asks for within a notification. Whatever the simulation is doing around it, this is looked at like
/// any other request: limits are reported, and collisions are looked for.
class [[nodiscard]] HostRequest
{
public:
    HostRequest(Core& core, vxRovanShellCollisionControl& collisions)
        : m_holds(collisions.ExchangeHolds({})),
          m_scope(End{core, collisions, std::exchange(core.isSettingUp, false), m_holds})
    {
        core.hostWay = nullptr; // it is that of the move around it
        if (m_holds != vxRovanShellCollisionControl::Holds())
            collisions.LookAfter(m_holds);
    }

private:
    struct End
    {
        void operator()(bool /*isFailing*/) const
        {
            core.isSettingUp = wasSettingUp;
            collisions.ExchangeHolds(holds);
        }

        Core& core;
        vxRovanShellCollisionControl& collisions;
        bool wasSettingUp;
        vxRovanShellCollisionControl::Holds holds;
    };

    vxRovanShellCollisionControl::Holds m_holds;
    Scope<End> m_scope;
};

} // namespace shell
