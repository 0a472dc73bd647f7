/*
 * Keeps the collision checker in step with the simulation and passes on what it finds. A step
 * comes in through Recheck, which either notes it as missed or goes on to LookAtStep and
 * CheckCollisions. There some objects are left out, the checker's machine is brought from its last
 * place to the present one, and the collected events go to the contacts. The last place tells
 * whether the checker may follow the programmed way or has to jump. Handlers may start another
 * check from within one, so a count of the checks shows the outer one that it is outdated.
 */
#include <rovan/shell/collision/vxRovanShellCollisionControl.h>

#include <rovan/control/measures/shortways.h>
#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/machine/query/walks.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/operations/machinestate/wideturns.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/shell/collision/checkedobjects.h>
#include <rovan/shell/collision/tooltolerance.h>
#include <rovan/shell/motion/currentway.h>
#include <rovan/verification/StockCutting.h>
#include <rovan/verification/stock/vxRovanStaticKervaStockCollisionChecker.h>

#include <engines/collision/vxCollisionCheckHelper.h>

#include <misc/core/Attempts.h>
#include <misc/core/ValueScope.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <tuple>
#include <utility>

using misc::vxstring;
using rovan::mkdObjectType;

namespace
{

/// The axis values of a move in the current operation.
shell::MachineWay::AxisValues NameValues(const shell::Core& core, const shell::Core::Move& move)
{
    shell::MachineWay::AxisValues values;
    const std::span<const float> programmed = move.GetAxisValues();
    for (std::size_t axis = 0; const auto& name : core.position.operation->axisNames.GetList())
    {
        // Names and values belong together by index. An axis beyond the end of the values, or one
        // whose value isn't finite, is left out instead of being given a made-up position.
        if (axis < programmed.size() && std::isfinite(programmed[axis])) // else the move before was refused
            values.emplace_back(*name, programmed[axis]);
        // Counts also where a value was left out, or else the names that follow would get their
        // neighbour's value.
        ++axis;
    }
    return values;
}

bool IsOfAny(const std::set<vxstring>& names, const shell::Contacts::Event& event)
{
    return std::visit([&](const vxRovObjectInterferenceEvent& base)
                      { return names.contains(base.GetFirstObjectId()) || names.contains(base.GetSecondObjectId()); },
                      event);
}

} // namespace

/// Keeps what a check finds until it is over, the first of each kind.
class vxRovanShellCollisionControl::Collector final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        Take(event);
    }
    void OnProximityEvent(const vxRovProximityEvent& event) override { Take(event); }

    // Checks empty this before a pass and take the events out after it, so that finds of different
    // passes don't mix.
    std::vector<shell::Contacts::Event> events;

private:
    template <class Kind>
    void Take(const Kind& event)
    {
        const auto getFirst = [](const Kind& of)
        { return std::tie(of.GetFirstObjectId(), of.GetFirstObjectCollidingComponentId()); };
        const auto getSecond = [](const Kind& of)
        { return std::tie(of.GetSecondObjectId(), of.GetSecondObjectCollidingComponentId()); };
        // Events are the same only if kind, objects and components agree. So a collision and a
        // proximity of the same two objects are both kept, as are contacts of two components of
        // one object.
        const auto isKnown = [&](const shell::Contacts::Event& other)
        {
            const auto* const known = std::get_if<Kind>(&other);
            return known != nullptr && // in either order
                   ((getFirst(*known) == getFirst(event) && getSecond(*known) == getSecond(event)) ||
                    (getFirst(*known) == getSecond(event) && getSecond(*known) == getFirst(event)));
        };
        if (std::ranges::none_of(events, isKnown))
            events.emplace_back(event);
    }
};

// TellsOfComponents runs while the plugin is being built and reads the parameters and the safety
// distances, so the class has to declare both of them before the plugin.
vxRovanShellCollisionControl::vxRovanShellCollisionControl(shell::Core& core, shell::View& view,
                                                           const Parameters& parameters, bool detectsProximity,
                                                           const vxRovanProximityDetectionParameters& safetyDistances)
    : m_core(core),
      m_view(view),
      m_parameters(parameters),
      m_detectsProximity(detectsProximity),
      m_safetyDistances(safetyDistances),
      m_plugin(0, {}, parameters.GetMode() == Parameters::Dynamic, TellsOfComponents(),
               detectsProximity ? misc::MakeAutoPointer<vxRovanProximityDetectionParameters>(safetyDistances)
                                : misc::vxAutoPointer<vxRovanProximityDetectionParameters>(),
               {}, vxRovanUtils::IsAutomationModeEnabled()),
      m_collector(misc::MakeAutoPointer<Collector>()),
      m_pairs(core, m_plugin, m_parameters),
      m_way(core.processor, m_plugin),
      m_colours(core, view),
      m_contacts(core, m_plugin, m_colours, m_parameters)
{
    m_plugin.RegisterNotificationHandler(m_collector, true);
}

// Defined here, where Collector is a complete type.
vxRovanShellCollisionControl::~vxRovanShellCollisionControl() = default;

void vxRovanShellCollisionControl::SetCollisionDetectionParameters(const Parameters& parameters)
{
    if (parameters == m_parameters)
        return;
    // Both refusals come before anything is stored, so a call that throws leaves the former
    // parameters in force.
    if (parameters.IsCollisionControlEngineEnabled() != m_parameters.IsCollisionControlEngineEnabled())
        throw misc::vxException(0,
                                u"Enable/Disable of collision checking once the simulation did start up, it is not "
                                u"supported yet!");
    if (parameters.GetInterpolatedCheckingParameters() != m_parameters.GetInterpolatedCheckingParameters())
        throw misc::vxException(0,
                                u"Change of collision checking interpolation parameters once the simulation did start "
                                u"up, it is not supported yet!");
    // Has to be found out before the new parameters overwrite the old ones.
    const bool isOtherMode = parameters.GetMode() != m_parameters.GetMode();
    m_parameters = parameters;
    if (!parameters.IsCollisionColoringEnabled())
        TakeBackColours();
    if (isOtherMode)
    {
        m_plugin.SetDynamicCollisionEnabled(parameters.GetMode() == Parameters::Dynamic);
        RenewPairs();
    }
    m_pairs.Invalidate();
    if (m_core.verification != nullptr && m_core.verification->IsEnabled())
        RecheckCollisions();
}

vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters
vxRovanShellCollisionControl::GetStepsOnTheWay() const
{
    auto steps = m_parameters.GetInterpolatedCheckingParameters();
    // A distance equal to the default counts as not chosen. On a machine that is in inches now,
    // the default millimetre becomes 1 / 25.4, about 0.039, while a chosen 0.1 stays 0.1 if the
    // machine's own units are inches too.
    const bool isChosen = steps.GetMaxDistance() != Parameters::InterpolatedCheckingParameters().GetMaxDistance();
    const auto& machine = m_core.machine;
    steps.SetMaxDistance(steps.GetMaxDistance() * // else it is a millimetre, also on machines in inches
                         measures::GetScaleFactor(isChosen ? machine.GetOwnUnits() : measures::vxUnitsFactory::Metric,
                                                  machine.GetUnits()));
    return steps;
}

void vxRovanShellCollisionControl::SetCollisionControlEnabled(bool isEnabled)
{
    const bool isPrepared = m_parameters.IsCollisionControlEngineEnabled();
    // An engine that was never prepared counts as switched off, so that switching on gets as far
    // as the preparation below, whatever the switch said before.
    const bool wasEnabled = m_switches.Enable(isEnabled) && isPrepared;
    if (wasEnabled == isEnabled)
        return;
    if (!isEnabled)
        return TakeBackColours(); // or else they would stay when nothing touches any more
    if (!isPrepared)
    {
        // Has to come first, since TakeMachine only forgets the machine while the engine isn't
        // enabled.
        m_parameters.EnableCollisionControlEngine(true);
        TakeMachine(m_core.machine.GetMachineDefinition());
    }
    // The tolerance depends on the switch: without cutting, tools lower it only while collisions
    // are looked for.
    UpdateTolerance();
    m_plugin.ResetTailstockStates({}, {});
    // Brings the checker here without looking at the way between, which went by while checks were
    // off.
    if (m_hasMissedSteps)
        Jump();
    RecheckCollisions();
}

bool vxRovanShellCollisionControl::TellsOfComponents() const
{
    return m_safetyDistances.IsToolPartsProximityDetectionEnabled() ||
           m_parameters.IsObjectComponentsCollisionDetailsComputingEnabled();
}

bool vxRovanShellCollisionControl::IsCollisionCheckingActive() const
{
    return m_parameters.IsCollisionControlEngineEnabled() && m_core.dispatcher.HasActiveHandlers();
}

// Returns the state from before, so that a caller can put it back. Switching on either checks this
// place at once or, if checks were off, goes on from here without looking at what was missed.
bool vxRovanShellCollisionControl::SetCollisionChecking(bool isOn, bool rechecks)
{
    const bool before = m_switches.FollowMoves(isOn);
    if (isOn && rechecks)
        RecheckCollisions();
    else if (isOn && !before)
        LeaveWayOut();
    return before;
}

void vxRovanShellCollisionControl::ReleaseChecks(Afterwards afterwards, bool isFailing)
{
    m_switches.Release(afterwards);
    if (afterwards == Afterwards::Begin)
    {
        // Done at once, even while others still hold the checks: a beginning has no way that leads
        // to it.
        m_plugin.ResetTailstockStates({}, {});
        Jump();
    }
    if (m_switches.AreHeld() || afterwards == Afterwards::Return)
        return;
    // Reached only when the last hold is gone. After a failure the missed way is left out instead
    // of checked.
    if (afterwards == Afterwards::Jump || isFailing)
        LeaveWayOut();
    else
    {
        const misc::ValueScope again(m_looksAgain, true); // the simulation may have come back to where it was
        RecheckCollisions();
    }
}

void vxRovanShellCollisionControl::LookAfter(const Holds& holds)
{
    // The comparison below is true when no other kind of hold is counted. It relies on Look being
    // the first value of Afterwards.
    const std::size_t lookers = holds[static_cast<std::size_t>(Afterwards::Look)];
    if (holds == Holds{lookers})
        RecheckCollisions();
    else
        Jump();
}

/// Goes on from here, but for a move that is under way: its end looks at all of it.
void vxRovanShellCollisionControl::LeaveWayOut()
{
    // In the dynamic mode, with the last place at 0.3 of a move and the simulation at 0.6 of it,
    // nothing jumps, and the check at its end still covers 0.3 to 1.
    if (m_hasMissedSteps && (m_core.position.completion == 1 || m_core.isMovedByHand || !HasGoneOn()))
        Jump();
}

void vxRovanShellCollisionControl::Recheck(bool isDue)
{
    m_core.timings.CountCollCheck();
    // Under such a hold the step isn't even noted as missed, so nothing jumps later on its
    // account.
    if (m_switches.AreHeldFor(Afterwards::Return))
        return;
    // Only steps that come while checks are off or held are missed. One that just isn't due leaves
    // the last place as it is, and the next check that follows the way covers it.
    if (!m_switches.AreOn() || m_switches.AreHeld())
        m_hasMissedSteps = true;
    else if (m_hasMachine && IsCollisionCheckingActive() && isDue)
    {
        m_core.timings.StartCollCheck();
        // Stops the clock on each way out, also when a check throws.
        const shell::Scope timing([this](bool /*isFailing*/) { m_core.timings.StopCollCheck(); });
        LookAtStep();
    }
}

void vxRovanShellCollisionControl::LeaveProgramme()
{
    // A running simulation may leave the programme in the middle of a move, where no check was
    // due. The rest of the way is looked at now, since no end of the move will do it.
    if (IsFollowingWay() && !HasLookedHere())
        Recheck(true);
}

void vxRovanShellCollisionControl::StayInMove() noexcept
{
    // The present completion is taken over without a check, so this is right only within the move
    // where the checker stands.
    if (m_lastPlace.nciNr != m_core.GetCurrentNciNr())
        return;
    m_lastPlace.completion = m_core.position.completion;
    // Once aside, the place stays so until the checker moves again. In the dynamic mode this makes
    // the next step due, and its axes then go evenly instead of as programmed.
    m_lastPlace.isAside = m_lastPlace.isAside || m_core.position.completion != 1;
}

void vxRovanShellCollisionControl::TakeBackColours()
{
    m_contacts.TakeBackColours();
    if (m_core.status != vxRovanSimulationStatus::Running)
        m_view.FlushGraphUpdates();
}

void vxRovanShellCollisionControl::LookAtStep()
{
    // CheckCollisions raises this count, so if it has changed after the warnings, a handler has
    // already had a newer place checked.
    const std::size_t count = m_checkCount;
    misc::Attempts attempts; // what a handler does with a warning doesn't keep the move from being checked
    attempts.Try([&] { WarnOfHiddenInsides(); });
    attempts.Try([&] { WarnOnLargeRotaryStep(); });
    if (m_checkCount == count) // else a handler has moved the machine
    {
        const shell::Core::Move* const move = m_core.GetCurrentMove();
        attempts.Try([&] { CheckCollisions(m_core.checksFully || (move != nullptr && move->IsPhantom())); });
    }
    attempts.Try([&] { WarnOfRefusedShapes(); });
    attempts.Finish();
    if (m_core.status != vxRovanSimulationStatus::Running)
        m_view.ShowWork();
}

/// While the simulation runs, the end of a move does for all of it, but in the interpolated mode, and where the machine
/// comes back to the programme.
bool vxRovanShellCollisionControl::IsCheckDue() const
{
    return m_parameters.GetMode() == Parameters::Interpolated || (m_lastPlace.isAside && IsFollowingWay()) ||
           m_core.position.completion == 1 || m_core.status != vxRovanSimulationStatus::Running;
}

void vxRovanShellCollisionControl::CheckCollisions(bool isFresh)
{
    // A check that a handler starts raises the count further, by which this one notices that it is
    // outdated.
    const std::size_t count = ++m_checkCount;
    if (m_core.machine.GetMachineDefinition()->GetUnits() != m_units) // a programme may change them
        TakeMachine(m_core.machine.GetMachineDefinition());
    misc::Attempts attempts; // an object that can't be checked doesn't keep the others from it
    attempts.Try([&] { m_plugin.UpdateChangedObjects(); });
    attempts.Try([&] { m_pairs.LeaveOutPairs(); });
    // Has to be empty before the machine moves, since the interpolated mode already collects
    // contacts on the way.
    m_collector->events.clear();
    const std::set<vxstring> phantoms = FindPhantomObjects();
    // Phantom objects have to be out already here, since FindToolsWithoutWay makes a check of its
    // own.
    m_plugin.LeaveOut(phantoms);
    const std::set<vxstring> late = FindToolsWithoutWay(attempts);
    std::set<vxstring> absent = phantoms;
    absent.insert(late.begin(), late.end());
    // Late tools stay out while the way is followed, as nobody knows how they got here.
    m_plugin.LeaveOut(std::move(absent));
    FollowMachine(attempts);
    attempts.Try([&] { MakeRoomInStocks(); });
    if (m_checkCount != count) // a handler that heard of contacts has moved the machine
        return attempts.Finish();
    attempts.Try([&] { m_plugin.CheckCollision(isFresh); });
    if (!late.empty())
    {
        // The finds from the way are put aside, so that the second pass fills an empty list.
        std::vector<shell::Contacts::Event> events = std::exchange(m_collector->events, {});
        // Now only the phantoms stay out: the late tools are checked where the machine stands, and
        // of this pass only events that involve them are added.
        m_plugin.LeaveOut(phantoms);
        attempts.Try([&] { m_plugin.CheckMachine(); });
        // What others have touched on the way may only be near now.
        std::ranges::copy_if(m_collector->events,
                             std::back_inserter(events),
                             [&](const shell::Contacts::Event& event) { return IsOfAny(late, event); });
        m_collector->events = std::move(events);
    }
    // Comes while the collector still has the checker's events, so that it can drop what the
    // engine finds a second time.
    attempts.Try([&] { AskEngine(); });
    // The events are moved out first. A handler that starts another check clears the collector,
    // but not the list that is being reported.
    attempts.Try([&] { m_contacts.Report(std::exchange(m_collector->events, {}), m_looksAgain); });
    attempts.Finish();
}

/// What seems to touch a stock may only be where cuts wait to be made.
void vxRovanShellCollisionControl::MakeRoomInStocks()
{
    if (m_core.verification != nullptr && m_plugin.AwaitsCuts())
        m_core.verification->ExecutePendingCuts();
}

/// It looks at the same pairs, where it has the machine itself. What both find is told once. It isn't asked after each
/// move: parts that turn, wires and stocks get their shapes only then.
void vxRovanShellCollisionControl::AskEngine()
{
    rovan::vxDemsaPlugin& engine = *m_core.engine;
    if (!engine.IsPoweredOn())
        return;
    engine.Synchronize();
    engine.SetCollisionTolerance(m_plugin.GetCollisionDetectionTolerance());
    // The pairs are built anew from those that the plugin checks now, so that none stays from an
    // earlier check.
    engine.RemoveCollisionPairs();
    const auto isStock = [&](const vxstring& name) // whoever cuts it looks after it
    {
        const auto found = m_core.processor.GetObjectMap().find(name);
        return found != m_core.processor.GetObjectMap().end() && found->second.type == mkdObjectType::StockGeometry;
    };
    for (const auto& [first, second] : m_plugin.GetCheckedPairs())
        if (!isStock(first) && !isStock(second))
            engine.AddCollisionPair(first, second);
    // Stands before the handler is set, so that the engine lets go of the collector even if the
    // check throws.
    const shell::Scope end([&](bool /*isFailing*/) { engine.SetCollisionHandler(nullptr); });
    engine.SetCollisionHandler(m_collector.Get());
    engine.CheckCollisions();
}

// Where the machine is

/// Whether the simulation has come here from its last place by going on.
bool vxRovanShellCollisionControl::HasGoneOn() const
{
    // A programme that no longer exists locks to null and so differs from the present one.
    if (m_lastPlace.programme.lock() != m_core.programme)
        return false;
    const std::uint32_t number = m_core.GetCurrentNciNr();
    // From 0.4 of move 5 the simulation goes on to 0.7 of it, but not back to 0.2. Move 6 follows
    // only once move 5 was looked at up to 1, since otherwise the rest of move 5 would be lost.
    return number == m_lastPlace.nciNr ? m_core.position.completion >= m_lastPlace.completion
                                       : number == m_lastPlace.nciNr + 1 && m_lastPlace.completion == 1;
}

bool vxRovanShellCollisionControl::IsFollowingWay() const
{
    return m_parameters.GetMode() == Parameters::Dynamic && HasGoneOn();
}

/// To where no partial moves lead.
bool vxRovanShellCollisionControl::LeadsToOperation() const
{
    const SimulationPosition& position = m_core.position;
    // Having gone on to the first move of an operation means that the checker stands either at the
    // end of the move before or in this one.
    return position.operation != nullptr && position.move == position.operation->moves.begin() && HasGoneOn();
}

bool vxRovanShellCollisionControl::HasLookedHere() const
{
    return m_lastPlace.programme.lock() == m_core.programme && m_lastPlace.nciNr == m_core.GetCurrentNciNr() &&
           m_lastPlace.completion == m_core.position.completion && !m_hasMissedSteps;
}

void vxRovanShellCollisionControl::FollowMachine(misc::Attempts& attempts)
{
    // The dynamic mode goes along the programmed way. The interpolated mode stops for checks only
    // on the way to an operation's first move, and a stop that fails doesn't keep the next ones
    // from being checked. Everything else jumps, and Jump remembers the place itself.
    if (IsFollowingWay())
        m_way.Move(GetProgrammedWay());
    else if (m_parameters.GetMode() == Parameters::Interpolated && LeadsToOperation())
        m_way.Visit(GetStepsOnTheWay(), [&] { attempts.Try([&] { m_plugin.CheckCollision(false); }); });
    else
        return Jump();
    RememberPlace();
}

void vxRovanShellCollisionControl::Jump()
{
    // Without a machine the last place and the note of missed steps stay as they were.
    if (!m_hasMachine)
        return;
    m_way.Jump();
    RememberPlace();
}

/// Whether the machine stands elsewhere than the programme says. The host may have led it back, too.
bool vxRovanShellCollisionControl::IsAside() const
{
    const shell::Core::Move* const move = m_core.GetCurrentMove();
    // The programmed values hold for the end of a move. Anywhere else there is nothing to compare
    // with, so the hand movement alone decides.
    if (!m_core.isMovedByHand || move == nullptr || m_core.position.completion != 1)
        return m_core.isMovedByHand;
    const auto isElsewhere = [this](const auto& axis)
    {
        const auto& [name, value] = axis;
        // Programmed values are floats, so the axis value is narrowed before the exact comparison.
        // Otherwise 0.1 as a double would differ from 0.1 as a float, and the axis would seem to
        // stand elsewhere.
        return m_core.processor.GetObjectMap().contains(name) &&
               static_cast<float>(m_core.processor.GetAxisValue(name)) != value;
    };
    return std::ranges::any_of(NameValues(m_core, *move), isElsewhere);
}

void vxRovanShellCollisionControl::RememberPlace()
{
    // Belongs after each movement of the checker, since the next check starts from this place.
    m_lastPlace = {m_core.programme, m_core.GetCurrentNciNr(), m_core.position.completion, IsAside()};
    m_hasMissedSteps = false;
}

/// @returns null when the axes go evenly
shell::MachineWay::AxesOnTheWay vxRovanShellCollisionControl::GetProgrammedWay() const
{
    const bool isHosts = m_core.hostWay != nullptr;
    // From 0.25 to 0.75 of the same move, start is 0.25 and way is 0.5, so a share of 0.5 asks for
    // 0.25 + 0.5 * 0.5 = 0.5. A new move starts at 0, and a way given by the host runs from 0 to
    // 1.
    const double start = !isHosts && m_core.GetCurrentNciNr() == m_lastPlace.nciNr ? m_lastPlace.completion : 0;
    const double way = isHosts ? 1 : m_core.position.completion - start;
    // A machine that was moved by hand, or stood aside before, didn't come along the programmed
    // way.
    const bool isStraight = !isHosts && (m_core.isMovedByHand || m_lastPlace.isAside);
    const shell::AxisWay follow = way != 0 && !isStraight ? shell::FollowCurrentMove(m_core) : nullptr;
    if (!follow)
        return {};
    return [this, start, way, follow](double share) { return NameValues(m_core, follow(start + way * share)); };
}

/// In a move that several streams make together, those that don't work yet
/// stand anywhere.
std::set<vxstring> vxRovanShellCollisionControl::FindPhantomObjects() const
{
    const std::uint32_t number = m_core.GetCurrentNciNr();
    // Move numbers count from one here, so zero and numbers past the end have no entry.
    if (!m_core.settings.isInAutomaticMode || number == 0 || number > m_core.programme->streamMoves.size())
        return {};
    std::set<vxstring> names;
    const auto& tools = m_core.GetCurrentOperation().tools;
    const auto add = [&](const vxstring& axisName)
    {
        const auto axis = m_core.processor.GetObjectMap().find(axisName);
        if (axis == m_core.processor.GetObjectMap().end())
            return;
        // Whatever hangs on an axis of a phantom move is left out, except held tools that the
        // current operation uses itself.
        for (const auto& object : rovan::vxRovanMachDefHelper::CollectSubtree(*axis->second.position))
            if (object->GetType() == mkdObjectType::PolygonalGeometry ||
                (object->GetType() == mkdObjectType::HeldTool &&
                 std::ranges::find(tools, object->GetName(), &vxRovanToolData::name) == tools.end()))
                names.insert(object->GetName());
    };
    for (const auto& location : m_core.programme->streamMoves[number - 1].locations)
        if (location.move->IsPhantom())
            std::ranges::for_each(location.operation->GetAxisNames(), add);
    return names;
}

/// Those of the operation that the one before it didn't have in their places.
std::set<vxstring> vxRovanShellCollisionControl::FindChangedTools() const
{
    const shell::Core::Operation& operation = *m_core.position.operation;
    // The first operation has none before it to compare with, so none of its tools count as
    // changed.
    if (operation.index == 0)
        return {};
    const auto& before = m_core.programme->operations->GetOperationAt(operation.index - 1)->tools;
    std::set<vxstring> names;
    for (const vxRovanToolData& tool : operation.tools)
    {
        const auto found = std::ranges::find(before, tool.name, &vxRovanToolData::name);
        // The number alone isn't enough: the tools themselves are compared by content, and a tool
        // that is missing on either side counts as changed.
        const bool isSame = found != before.end() && found->number == tool.number && found->tool && tool.tool &&
                            *found->tool == *tool.tool;
        if (!isSame)
            names.insert(tool.name);
    }
    return names;
}

/// Operations often end where tools are changed, and the next one goes on from there. But where a changed tool would
/// touch something, the machine must have gone elsewhere to change it, and nobody knows how it came to the operation.
std::set<vxstring> vxRovanShellCollisionControl::FindToolsWithoutWay(misc::Attempts& attempts)
{
    // Once the last place is within this first move, the way to the operation lies behind.
    if (m_parameters.GetMode() == Parameters::Discrete || !LeadsToOperation() ||
        m_lastPlace.nciNr == m_core.GetCurrentNciNr())
        return {};
    const std::set<vxstring> changed = FindChangedTools();
    if (changed.empty())
        return {};
    m_way.GoBack();
    // This check is only a trial. Earlier finds are dropped here and its own are taken out below,
    // so that none of them is reported as a contact.
    m_collector->events.clear();
    attempts.Try([&] { m_plugin.CheckMachine(); });
    std::set<vxstring> names;
    for (const shell::Contacts::Event& event : std::exchange(m_collector->events, {}))
        if (const auto* const collision = std::get_if<vxRovCollisionEvent>(&event))
        {
            const vxstring& first = collision->GetFirstObjectId();
            const vxstring& second = collision->GetSecondObjectId();
            if (m_way.StandAlike(first, second)) // as with a holder that sits deep in its spindle
                continue;
            for (const vxstring& name : {first, second})
                if (changed.contains(name))
                    names.insert(name);
        }
    return names;
}

/// Whether the current move turns an axis by more than half a turn. Ways that are made short don't count.
bool vxRovanShellCollisionControl::TurnsWidely() const
{
    const SimulationPosition& position = m_core.position;
    // The first move has none before it in its operation, so std::prev would step out of the list.
    if (position.move.IsEnd() || position.move == position.operation->moves.begin())
        return false;
    const std::span<const float> before = std::prev(position.move)->GetAxisValues();
    const auto axes = rovan::FindWideTurns(m_core.processor,
                                           opCollection::vxRovanOperationAxisCache::GetAxisNames(*position.operation),
                                           before,
                                           position.move->GetAxisValues());
    if (axes.empty())
        return false;
    const auto shortWays = FindShortWayAxes(m_core.simulation, *position.operation, *position.move, before);
    // One wide turn that isn't made the short way is enough, even if other axes go the short way.
    return std::ranges::any_of(axes,
                               [&](std::size_t axis) { return std::ranges::find(shortWays, axis) == shortWays.end(); });
}

void vxRovanShellCollisionControl::WarnOnLargeRotaryStep()
{
    constexpr std::uint32_t LargeTurnText = 264;
    if (m_parameters.GetMode() != Parameters::Dynamic || m_core.isSettingUp || m_core.position.completion != 1 ||
        m_core.GetCurrentNciNr() == m_warnedAt || !TurnsWidely())
        return;
    // Set before the warning goes out, so that a check started by a handler doesn't warn of the
    // same move again.
    m_warnedAt = m_core.GetCurrentNciNr();
    m_core.Warn(rovan::LargeTurnWarning, LargeTurnText);
}

/// @param known of which the user has been told
void vxRovanShellCollisionControl::WarnOf(Names& known, Names found, const vxstring& start, const vxstring& end)
{
    // If a single name changes, all names go through the loop again, and AddWarning decides which
    // of them are told.
    if (found == known)
        return;
    known = std::move(found);
    for (const vxstring& name : Names(known)) // a handler may bring others
    {
        const vxstring text = start + name + end;
        if (m_core.machine.AddWarning(text))
            m_core.dispatcher.NotifyWarningMessage({rovan::LoadWarning, text});
    }
}

void vxRovanShellCollisionControl::WarnOfHiddenInsides()
{
    WarnOf(m_openObjects,
           m_plugin.FindOpenObjects(),
           u"The surface of \"",
           u"\" has holes. What lies wholly within it isn't found.");
}

/// Why the checker refuses them stands in the log.
void vxRovanShellCollisionControl::WarnOfRefusedShapes()
{
    WarnOf(m_refusedObjects,
           m_plugin.FindRefusedObjects(),
           u"\"",
           u"\" isn't checked for collisions, since its shape can't be used.");
}

// Objects and pairs

void vxRovanShellCollisionControl::OnObjectAdded(const Object& object, const Object* parent)
{
    if (!m_hasMachine)
        return;
    // If the object brings pairs, the way drops what it knows of objects; otherwise it only takes
    // this one in.
    if (m_pairs.AddPairsOf(object))
        m_way.ForgetObjects();
    else
        m_way.AddObject(object, parent);
}

void vxRovanShellCollisionControl::OnObjectRemoved(const Object& object)
{
    if (m_contacts.IsColliding(object.GetName()))
        m_colours.RestoreObject(object.GetName());
    m_way.ForgetObjects();
    m_pairs.ForgetObject(object.GetName());
    m_plugin.RemoveObject(object.GetName());
}

void vxRovanShellCollisionControl::RefreshObject(const vxstring& name)
{
    m_plugin.UpdateObjectGeometry(name);
}

void vxRovanShellCollisionControl::RenameObject(const vxstring& oldName, const vxstring& newName)
{
    m_way.ForgetObjects();
    m_pairs.Invalidate();
    m_plugin.RenameObject(oldName, newName);
}

void vxRovanShellCollisionControl::AddCollisionPairs(const Names& first, const Names& second)
{
    if (!m_hasMachine)
        return;
    m_way.ForgetObjects();
    m_pairs.AddCollisionPairs(first, second);
}

void vxRovanShellCollisionControl::RemoveCollisionPairs(const Names& first, const Names& second)
{
    m_pairs.RemoveCollisionPairs(first, second);
}

void vxRovanShellCollisionControl::ReportVerifierToolCollision(const opCollection::MovePlace& place,
                                                               const vxstring& toolName, const vxstring& otherName,
                                                               double completion, std::uint32_t flags)
{
    // The distances are scaled for each report, since a programme may change the machine's units
    // in between.
    m_contacts.ReportVerifierToolCollision(
        place, toolName, otherName, completion, flags, shell::ScaleSafetyDistances(m_core, m_safetyDistances));
}

// Machine and programme

void vxRovanShellCollisionControl::TakeMachine(const vxRovanMachineDefinitionHolder::Definition& machine)
{
    if (!machine || !m_parameters.IsCollisionControlEngineEnabled())
        return ForgetMachine();
    // Shapes in the former units are of no use, so the old machine goes before new ones are
    // prepared.
    if (machine->GetUnits() != m_units)
        ForgetMachine(); // no shape stays the same
    // Prepared while the old machine is still loaded, so that shapes it shares with the new one
    // needn't be made again. The local list then keeps them alive from ForgetMachine until the
    // pairs have taken the machine.
    const auto shapes = shell::PrepareCheckedShapes(m_core);
    ForgetMachine();
    // CheckCollisions compares with these units and takes the machine again when they differ.
    m_units = machine->GetUnits();
    m_hasMachine = true;
    if (m_detectsProximity)
        m_plugin.SetSafetyDistances(shell::ScaleSafetyDistances(m_core, m_safetyDistances));
    UpdateStockCheckers();
    m_pairs.TakeMachine();
    UpdateTolerance();
}

void vxRovanShellCollisionControl::UpdateStockCheckers()
{
    if (m_core.verification == nullptr)
        return m_plugin.SetStockCheckers({});
    // The function refers to the verification without owning it, so the verification has to
    // outlive its use by the plugin.
    m_plugin.SetStockCheckers(
        [&cutting = *m_core.verification](const rovan::mkdStockGeometry& stock, bool isDynamic, double safetyDistance)
        {
            return std::make_unique<vxRovanStaticKervaStockCollisionChecker>(cutting, stock, isDynamic, safetyDistance);
        });
}

void vxRovanShellCollisionControl::RenewPairs()
{
    // TakeMachine clears the last place, but the simulation hasn't moved. With the place put back,
    // the next check can go on from there.
    const Place place = m_lastPlace;
    TakeMachine(m_core.machine.GetMachineDefinition());
    m_lastPlace = place;
}

void vxRovanShellCollisionControl::ForgetMachine()
{
    // From here on Recheck and Jump leave the plugin alone until another machine is taken.
    m_hasMachine = false;
    m_way.ForgetObjects();
    m_lastPlace = {};
    m_plugin.Reset();
    m_plugin.SetMachineDefinition({});
    for (Names* const known : {&m_openObjects, &m_refusedObjects}) // the next machine may have them
        known->clear();
}

void vxRovanShellCollisionControl::TakeProgramme()
{
    // Move numbers are only unique within a programme, so the same number may warn again in the
    // next one.
    m_warnedAt = 0;
    // Only here is the user told of a lowered tolerance; the other callers of UpdateTolerance drop
    // its warning.
    if (const auto warning = UpdateTolerance())
        m_core.dispatcher.NotifyWarningMessage(*warning);
}

void vxRovanShellCollisionControl::Forget()
{
    m_contacts.Forget();
    m_contacts.SetStandIns({});
    m_plugin.ResetTailstockStates({}, {});
    m_lastPlace = {};
}

void vxRovanShellCollisionControl::Rewind()
{
    // The last place may stay: coming from a later move to an earlier one isn't going on, so the
    // next check jumps.
    m_contacts.Forget();
    m_warnedAt = 0;
}

/// @returns what the user hears when the programme is loaded
std::optional<misc::vxWarningMessage> vxRovanShellCollisionControl::UpdateTolerance()
{
    // Machine, programme and switch all affect the tolerance, so the thresholds derived from it
    // are set again together with it.
    const std::set<double> worseBy = {2, 3, 10};
    auto [tolerance, warning] =
        shell::ComputeCollDetToleranceForTools(m_core, m_safetyDistances, m_switches.IsEnabled());
    m_plugin.SetCollisionDetectionTolerance(tolerance,
                                            vxCollisionCheckHelper::GetAdditionalDepthThresholds(tolerance, worseBy));
    return warning;
}
