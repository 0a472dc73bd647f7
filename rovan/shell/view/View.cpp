/*
 * Keeps for each view which objects are shown, how, and what is followed, and passes this on to a
 * graph that may come and go. Changes are stored here first and reach the graph only if there is
 * one; SetGraphRepresentation tells a new graph all of it again. The objects themselves come from
 * the core's object map. Group states and focus are changed in the current view, the focused one
 * of several. Changes of focus object and spindles are merely marked as stale until
 * FlushGraphUpdates, which does nothing while automatic rendering is off. Drawing that goes
 * through TellOfFailure reports its errors to the dispatcher instead of throwing.
 */
#include <rovan/shell/view/View.h>

#include <rovan/errors/currenterror.h>
#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/settings/stockvisibility.h>
#include <rovan/shell/core/Scope.h>
#include <rovan/shell/view/focusobject.h>
#include <rovan/shell/view/workcoordinatepoints.h>

#include <algorithm>
#include <iterator>
#include <set>

namespace shell
{
namespace
{

using State = ObjectGroupVisualState;
using Focus = ViewRecord::Focus;

// Only geometries have an appearance. TellStates casts without a check, so whatever is passed to
// it must have gone through here.
bool CanBeSeen(const View::Object& object)
{
    return dynamic_cast<const rovan::mkdGeometry*>(&object) != nullptr;
}

/// Also those that the user has taken away one by one.
void ShowAllPartsOfTools(const Core& core)
{
    for (const auto& [name, entry] : core.processor.GetObjectMap())
        if (auto* const tool = dynamic_cast<rovan::mkdHeldTool*>(entry.position->GetValue().Get()))
            for (const auto part : rovan::ToolPartDisplays::AllParts)
            {
                rovan::ToolPartDisplays::Display& display = tool->GetPart(part);
                display.isVisible = true;
                mmedia::vxAppearance appearance = display.Get();
                // Only the transparency returns to its initial value; the rest of the appearance
                // stays as it is now.
                appearance.SetTransparency(display.GetInitial().GetTransparency());
                display.Set(appearance);
            }
}

} // namespace

void View::SetGraphRepresentation(vxRovanGraphRepresentation* graph)
{
    // This comes first, because ShowObject and FlushGraphUpdates below work on m_graph.
    m_graph = graph;
    if (graph == nullptr)
        return;
    graph->SetUnits(m_core.machine.GetUnits());
    graph->SetSceneTransform(m_machineMatrix);
    graph->SetShowSceneFlag(m_showsMachineCenterPoint);
    graph->ShowSimulationStatus(m_showsSimulationMode);
    ForEachObject([this](const Object& object) { ShowObject(object); });
    // The graph is told directly, since Follow would find the record unchanged and stay silent.
    for (std::uint32_t view = 0; view < ViewCount; ++view)
        graph->FollowObject(m_records[view].followed, view);
    for (mmedia::vxOpenGLSceneSheetFeeder* const provider : m_providers)
        graph->AddInformationProvider(misc::Borrow(provider));
    // Both callbacks hold this view, so the graph must not call them once the view is gone.
    graph->SetAxisArrows([this] { return GetAxisArrows(); });
    graph->SetViewChangeListener([this] { TellOfViewChange(); });
    m_areSpindlesStale = true;
    FlushGraphUpdates();
}

void View::AddInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& provider)
{
    // Only the address is kept, so the provider must live until it is removed here.
    m_providers.push_back(&provider);
    if (m_graph != nullptr)
        m_graph->AddInformationProvider(misc::Borrow(&provider));
}

void View::RemoveInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& provider)
{
    std::erase(m_providers, &provider);
    if (m_graph != nullptr)
        m_graph->RemoveInformationProvider(provider);
}

void View::AddAxisMarks(const std::shared_ptr<const rovan::AxisMarks>& marks)
{
    // The marks belong to whoever added them and disappear when released there. Adding the same
    // marks again moves them to the end instead of doubling their arrows.
    std::erase_if(m_axisMarks, [&](const auto& each) { return each.expired() || each.lock() == marks; });
    m_axisMarks.push_back(marks);
}

void View::AddViewChangeListener(const std::shared_ptr<const std::function<void()>>& listener)
{
    // Here only dead listeners are dropped: one that is added twice is called twice.
    std::erase_if(m_viewChangeListeners, [](const auto& each) { return each.expired(); });
    m_viewChangeListeners.push_back(listener);
}

void View::TellOfViewChange() const
{
    // The loop runs over a copy, because a listener may add another one and so change the list.
    // The lock keeps each listener alive during its own call.
    for (const auto& each : std::vector(m_viewChangeListeners))
        if (const auto listener = each.lock())
            (*listener)();
}

void View::SetTurningSpindles(std::function<std::vector<rovan::TurningSpindle>()> find)
{
    // The function isn't called now but at the next flush with automatic rendering on, so what it
    // uses must still be there then.
    m_findTurningSpindles = std::move(find);
    m_areSpindlesStale = true;
}

void View::ShowTurningSpindles()
{
    // This needs a graph, which FlushGraphUpdates has checked. The flag is cleared first, so a
    // search that throws isn't repeated with every flush.
    m_areSpindlesStale = false;
    m_graph->ShowTurningSpindles(m_findTurningSpindles ? m_findTurningSpindles()
                                                       : std::vector<rovan::TurningSpindle>());
}

std::vector<rovan::AxisArrow> View::GetAxisArrows() const
{
    std::vector<rovan::AxisArrow> arrows;
    const auto machine = m_core.machine.GetMachineDefinition();
    for (const auto& each : m_axisMarks)
        if (const auto marks = each.lock(); marks != nullptr && machine)
            std::ranges::move(rovan::GetAxisArrows(*machine, *marks), std::back_inserter(arrows));
    return arrows;
}

template <class Function>
void View::ForEachObject(Function function) const
{
    // The function must not add objects to the map or remove them while it is walked.
    for (const auto& [name, entry] : m_core.processor.GetObjectMap())
        if (const Object& object = *entry.position->GetValue(); CanBeSeen(object))
            function(object);
}

std::uint32_t View::GetCurrentView() const
{
    // A single picture is view 0. An index outside the records also becomes 0, so the result can
    // be used on m_records unchecked.
    const std::uint32_t view = m_graph != nullptr && m_graph->IsMultiView() ? m_graph->GetFocusedView() : 0;
    return view < ViewCount ? view : 0;
}

// Objects

void View::AddObjectGraphics(const Object& object)
{
    // The new object may be the one that a focus is waiting for; the next flush looks for it.
    m_isFocusStale = true;
    if (m_graph != nullptr && CanBeSeen(object))
        ShowObject(object);
}

void View::ShowObject(const Object& object)
{
    m_graph->CreateObjectGraphics(object);
    TellStates(object);
}

/// Who edits the machine sees each object as it is, but for those that are wholly transparent.
void View::TellStates(const Object& object)
{
    const bool isEdited = m_core.machine.IsInEditMode();
    // While the machine is edited the records are passed over but not changed, so their states
    // return when the objects are told again after editing.
    const bool isHidden =
        isEdited && static_cast<const rovan::mkdGeometry&>(object).GetAppearance().GetTransparency() == 1;
    for (std::uint32_t view = 0; view < ViewCount; ++view)
        m_graph->SetVisualState(object,
                                !isEdited  ? m_records[view].GetState(object)
                                : isHidden ? State::Hidden
                                           : State::Visible,
                                view);
}

void View::UpdateObjectGraphics(const Object& object)
{
    if (m_graph == nullptr || !CanBeSeen(object))
        return;
    m_graph->UpdateObject(object);
    // The edit may have changed the transparency, which decides in edit mode whether the object is
    // hidden.
    TellStates(object);
}

void View::UpdateObjectColours(const Object& object)
{
    if (m_graph != nullptr)
        m_graph->SynchronizeViewsObject(object);
}

void View::RemoveObjectGraphics(const Object& object)
{
    m_isFocusStale = true;
    // The records hold bare pointers, so they must let go of the object before it disappears, even
    // when there is no graph.
    for (std::uint32_t view = 0; view < ViewCount; ++view)
        if (m_records[view].followed == &object)
            Follow(view, nullptr);
    if (m_graph != nullptr && CanBeSeen(object))
        m_graph->RemoveObjectGraphics(object);
}

/// The new name may make it a part of the housing.
void View::RenameObject(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    // States of single objects are kept by name, so each view has to carry them over.
    for (ViewRecord& record : m_records)
        record.RenameSingleObject(oldName, newName);
    const auto found = m_core.processor.GetObjectMap().find(newName);
    if (m_graph == nullptr || found == m_core.processor.GetObjectMap().end())
        return;
    UpdateObjectGraphics(*found->second.position->GetValue());
}

void View::RebuildMachineGraphics()
{
    if (m_graph == nullptr)
        return;
    ForEachObject(
        [this](const Object& object)
        {
            if (object.GetType() != rovan::mkdObjectType::ToolpathGeometry)
                m_graph->UpdateObject(object);
        });
    FlushGraphUpdates();
}

// Groups

State View::GetObjectGroupVisualState(ObjectGroupType group) const
{
    return GetCurrentRecord().GetState(group);
}

bool View::IsObjectGroupEnabled(ObjectGroupType group) const
{
    return GetObjectGroupVisualState(group) != State::Hidden;
}

bool View::IsObjectGroupTransparent(ObjectGroupType group) const
{
    // This asks for exactly one state: a group that is TransparentOpaque counts as enabled, but
    // neither as transparent nor as opaque.
    return GetObjectGroupVisualState(group) == State::Transparent;
}

bool View::IsObjectGroupOpaque(ObjectGroupType group) const
{
    return GetObjectGroupVisualState(group) == State::Opaque;
}

void View::SetObjectGroupVisualState(ObjectGroupType group, State state)
{
    // The record must change first, because ShowGroup reads from it what to tell the graph.
    GetCurrentRecord().SetState(group, state);
    ShowGroup(group);
    if (m_graph == nullptr)
        return;
    if (group == ObjectGroupType::Stock)
    {
        rovan::SetStockShownAtStart(state != State::Hidden);
        m_core.dispatcher.NotifyVisibilityChanged();
    }
    FlushGraphUpdates();
}

void View::ShowGroup(ObjectGroupType group)
{
    // The parts belong to the tools and not to the graph, so they are restored even without one.
    if (group == ObjectGroupType::Tools && IsObjectGroupEnabled(group))
        ShowAllPartsOfTools(m_core);
    if (m_graph == nullptr)
        return;
    const std::uint32_t view = GetCurrentView();
    ForEachObject(
        [&](const Object& object)
        {
            if (IsInGroup(object.GetName(), object.GetType(), group))
                m_graph->SetVisualState(object, m_records[view].GetState(object), view);
        });
}

void View::SetObjectVisualState(const Object& object, State state)
{
    ViewRecord& record = GetCurrentRecord();
    const ObjectGroupType group = GetObjectGroupOfType(object.GetType());
    // The object's own state is stored before the walk below, which reads it back together with
    // the others.
    record.SetState(object, state);

    std::vector<std::pair<const Object*, State>> states;
    std::set<State> shownStates;
    ForEachObject(
        [&](const Object& each)
        {
            if (each.GetType() != object.GetType())
                return;
            states.emplace_back(&each, record.GetState(each));
            // A group has one state for objects that may differ. Hidden and two Transparent give
            // Transparent, Transparent and Opaque give Visible, and all Hidden gives Hidden.
            if (const State shown = states.back().second; shown != State::Hidden)
                shownStates.insert(shown == State::TransparentOpaque ? State::Visible : shown);
        });
    const State before = record.GetState(group);
    const State now = shownStates.empty()       ? State::Hidden
                      : shownStates.size() == 1 ? *shownStates.begin()
                                                : State::Visible;
    // Setting the group would override the states of its single objects, so those collected above
    // are written back afterwards.
    record.SetState(group, now);
    for (const auto& [each, itsState] : states)
        record.SetState(*each, itsState);

    // The other objects keep their states, so the graph needs to hear of this one only.
    if (m_graph != nullptr)
        m_graph->SetVisualState(object, m_records[GetCurrentView()].GetState(object), GetCurrentView());
    if (now != before)
        m_core.dispatcher.NotifyVisibilityChanged();
}

void View::RecordObjectGroupVisualState(ObjectGroupType group, State state)
{
    ViewRecord& record = GetCurrentRecord();
    if (record.GetState(group) == state)
        return;
    // Only the group's own state is to change. The states of its objects are saved and written
    // back, and the graph isn't told, so the picture stays the same.
    std::vector<std::pair<const Object*, State>> states;
    ForEachObject(
        [&](const Object& object)
        {
            if (IsInGroup(object.GetName(), object.GetType(), group))
                states.emplace_back(&object, record.GetState(object));
        });
    record.SetState(group, state);
    for (const auto& [object, itsState] : states)
        record.SetState(*object, itsState);
}

// Drawing

bool View::SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced)
{
    if (m_graph == nullptr)
        return false;
    // Nothing changes, and isOn is then also the state before, which is what this method returns.
    if (m_graph->IsImmediateUpdate() == isOn)
        return isOn;
    // Switching comes before showing, since a flush does nothing while updates are off.
    const bool before = m_graph->SetImmediateUpdate(isOn);
    const bool showsWaiting = isOn && !keepsWaiting;
    if (showsWaiting || isForced)
        ShowWork(!showsWaiting);
    return before;
}

template <class Work>
void View::TellOfFailure(const Work& draw) const
{
    // A failed drawing must not break off the work of the caller, such as taking over a programme,
    // so the error goes to the dispatcher and the next step still runs.
    try
    {
        draw();
    }
    catch (...)
    {
        m_core.dispatcher.NotifySimulationError(exceptions::GetCurrentError());
    }
}

void View::ShowWork(bool isForced)
{
    TellOfFailure([&] { FlushGraphUpdates(isForced); });
}

bool View::GetAutomaticRendering() const
{
    return m_graph == nullptr || m_graph->IsImmediateUpdate();
}

void View::FlushGraphUpdates(bool isForced)
{
    // The stale flags stay set on this way out, so the first flush after switching on makes up for
    // what was missed.
    if (m_graph == nullptr || !m_graph->IsImmediateUpdate())
        return;
    if (m_isFocusStale)
        FollowFocusObjects();
    // An empty list takes away the points that were shown before.
    m_graph->ShowWorkCoordinatePoints(m_showsWorkCoordinatePoints ? GetWorkCoordinatePoints(m_core)
                                                                  : vxRovanGraphRepresentation::WorkCoordinatePoints());
    if (m_areSpindlesStale)
        ShowTurningSpindles();
    // This comes last, so that the picture includes everything set above.
    m_graph->FlushPendingObjectUpdates(isForced);
}

// Looking

void View::SetMachineMatrix(const Matrix& matrix)
{
    m_machineMatrix = matrix;
    if (m_graph != nullptr)
        m_graph->SetSceneTransform(matrix);
}

void View::EnableFocus(Focus focus, bool isOn)
{
    const std::uint32_t view = GetCurrentView();
    ViewRecord& record = m_records[view];
    if (isOn && record.focus != focus)
    {
        const Object* const object = FindFocusObject(m_core, focus);
        // The focus is stored even if no object was found, so that FollowFocusObjects can find one
        // later.
        record.focus = focus;
        if (object == nullptr && focus == Focus::WorkArea)
            return; // the picture stays as it is until a job says where the work is
        Follow(view, object);
        ShowSurroundings(false);
        // These come after the surroundings were hidden, so a group that is in both ends up
        // visible.
        for (const ObjectGroupType group : {GetObjectGroupOfType(GetWorkAreaKind(m_core)), ObjectGroupType::Tools})
            ShowIfHidden(group);
    }
    else if (!isOn && (record.focus == focus || record.focus == Focus::None))
    {
        record.focus = Focus::None;
        Follow(view, nullptr);
        ShowSurroundings(true);
    }
    // The result isn't needed, but the names must be stored, or the next ReapplyFocus would take
    // this change for a new one and fit the picture again.
    TakeChangeOfFocus();
    FinishFocusChange(true);
}

std::uint32_t View::GetDrawnView() const
{
    return m_graph != nullptr && m_graph->IsMultiView() ? m_graph->GetDrawnView() : 0;
}

bool View::GetNodeHighlightFlag() const
{
    // This reads the record of the view being drawn, whereas SetNodeHighlightFlag sets that of the
    // current view.
    return m_records[GetDrawnView()].highlightsToolpaths;
}

/// What no longer stands out does so in no view.
void View::SetNodeHighlightFlag(bool isOn)
{
    if (!isOn)
        for (ViewRecord& record : m_records)
            record.highlightsToolpaths = false;
    GetCurrentRecord().highlightsToolpaths = isOn;
}

void View::ShowSurroundings(bool isShown)
{
    // Hiding covers all surroundings, showing only those that are hidden. One that was transparent
    // before being hidden comes back as Visible.
    for (const ObjectGroupType group : ViewRecord::Surroundings)
        if (isShown)
            ShowIfHidden(group);
        else
        {
            GetCurrentRecord().SetState(group, State::Hidden);
            ShowGroup(group);
        }
}

void View::ShowIfHidden(ObjectGroupType group)
{
    if (IsObjectGroupEnabled(group))
        return;
    GetCurrentRecord().SetState(group, State::Visible);
    ShowGroup(group);
}

void View::Follow(std::uint32_t view, const Object* object)
{
    // The record changes in any case, but the graph hears only of a different object.
    if (std::exchange(m_records[view].followed, object) != object && m_graph != nullptr)
        m_graph->FollowObject(object, view);
}

void View::FollowFocusObjects()
{
    // It is cleared before the search, so that a search that throws isn't repeated with every
    // flush.
    m_isFocusStale = false;
    for (std::uint32_t view = 0; view < ViewCount; ++view)
        Follow(view, FindFocusObject(m_core, m_records[view].focus));
}

/// @returns whether any view follows something else than at the last call. What was mounted anew is still the same.
bool View::TakeChangeOfFocus()
{
    bool isAnyOther = false;
    for (ViewRecord& record : m_records)
    {
        const misc::vxstring name = record.followed != nullptr ? record.followed->GetName() : misc::vxstring();
        // The exchange must run for every record. With || instead of |= the first change would
        // leave the remaining names outdated.
        isAnyOther |= std::exchange(record.fittedName, name) != name;
    }
    return isAnyOther;
}

void View::ReapplyFocus(bool isNewScene)
{
    FollowFocusObjects();
    const bool hasChanged = TakeChangeOfFocus();
    // In a new scene the object may have kept its name and yet lie elsewhere, so a current view
    // with a focus is finished anyway. Several views aren't fitted here.
    if (hasChanged || (isNewScene && GetCurrentRecord().focus != Focus::None))
        FinishFocusChange(m_graph != nullptr && !m_graph->IsMultiView());
}

void View::TakeProgramme()
{
    const bool hasSeveralViews = m_graph != nullptr && m_graph->IsMultiView();
    if (m_graph != nullptr && !hasSeveralViews)
        TellOfFailure([this] { m_graph->FitAll(); });
    ShowWork();
    ReapplyFocus(true);
    // The views are reset last, when the objects that they follow are known.
    if (hasSeveralViews)
        TellOfFailure([this] { m_graph->ResetViewsContent(); });
}

void View::FinishFocusChange(bool fits)
{
    if (m_graph == nullptr)
        return;
    // The graph draws the pending changes before the fit, since they alter what has to fit in.
    m_core.dispatcher.NotifyVisibilityChanged();
    ShowWork();
    if (fits)
        TellOfFailure([this] { m_graph->FitAll(); });
}

View::Box View::GetCurrentSceneBoundingBox() const
{
    return m_graph != nullptr ? m_graph->GetSceneBoundingBox() : Box();
}

// Beside the machine

void View::ShowWorkCoordinatePoint(bool shows)
{
    m_showsWorkCoordinatePoints = shows;
    FlushGraphUpdates();
}

void View::ShowMachineCenterPoint(bool shows)
{
    m_showsMachineCenterPoint = shows;
    if (m_graph != nullptr)
        m_graph->SetShowSceneFlag(shows);
}

bool View::IsShowSimulationModeDisplay() const
{
    // The graph's own answer counts while there is one; the member serves for the time without it.
    return m_graph != nullptr ? m_graph->IsSimulationStatusShown() : m_showsSimulationMode;
}

void View::ShowSimulationModeDisplay(bool shows)
{
    m_showsSimulationMode = shows;
    if (m_graph != nullptr)
        m_graph->ShowSimulationStatus(shows);
}

// The machine

void View::AdoptMachine()
{
    if (m_graph == nullptr)
        return;
    m_graph->SetUnits(m_core.machine.GetUnits());
    // The states depend on whether the machine is being edited, so every object is told again.
    ForEachObject([this](const Object& object) { TellStates(object); });
    FollowFocusObjects();
    m_core.dispatcher.NotifyVisibilityChanged();
    ShowWork();
    TellOfFailure([this] { m_graph->ResetViewsContent(); });
}

/// The next machine is seen as a whole, unless the user sees none of it or looks at something else.
void View::ForgetMachine()
{
    ForEachObject([this](const Object& object) { RemoveObjectGraphics(object); });
    for (ViewRecord& record : m_records)
    {
        // States kept by name would otherwise apply to objects of the next machine that have the
        // same name.
        record.ForgetSingleObjects();
        // Without a focus, a Transparent group becomes Visible and a Hidden one stays Hidden. With
        // a focus both groups become Hidden.
        for (const ObjectGroupType group : {ObjectGroupType::Geometries, ObjectGroupType::TailStock})
            record.CorrectState(group,
                                record.focus == Focus::None && record.GetState(group) != State::Hidden ? State::Visible
                                                                                                       : State::Hidden);
    }
}

void View::Forget() noexcept
{
    // This only marks things as outdated, so nothing is searched or drawn here.
    m_isFocusStale = true;
    m_moveList.InvalidateColumns();
}

// The list of moves

bool View::HasValidTimes() const
{
    return m_core.programme->hasValidTimes;
}

std::optional<double> View::GetMachineAxisValue(const misc::vxstring& name) const
{
    const auto found = m_core.processor.GetObjectMap().find(name);
    if (found == m_core.processor.GetObjectMap().end())
        return std::nullopt;
    const auto* const axis = dynamic_cast<const rovan::mkdAxis*>(found->second.position->GetValue().Get());
    // An object that isn't an axis yields 0, while an unknown name yields no value, so callers can
    // tell the two apart.
    return axis != nullptr ? axis->GetValue() : 0;
}

} // namespace shell
