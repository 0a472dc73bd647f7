#pragma once

#include <rovan/machine/editing/axisarrows.h>
#include <rovan/operations/movelist/vxRovanMoveListInformation.h>
#include <rovan/shell/core/Core.h>
#include <rovan/shell/view/ViewRecord.h>
#include <rovan/shell/view/vxRovanMoveListInformationProvider.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

#include <array>

namespace shell
{

/// Knows how the machine is to be shown, and shows it if there is a picture.
///
/// What the picture shows depends only on what is chosen here and on where the simulation stands, not on how it came
/// there or since when there is a picture. Changes are seen when they are flushed.
class View final : private MoveListSource
{
public:
    using Object = rovan::mkdKinematicObject;
    using Matrix = Object::Matrix;
    using Box = vxRovanGraphRepresentation::Box;

    explicit View(Core& core) : m_core(core) {}

    /// Shows all that there is to be seen.
    /// @param graph empty so far; null for none
    void SetGraphRepresentation(vxRovanGraphRepresentation* graph);
    [[nodiscard]] vxRovanGraphRepresentation* GetGraphRepresentation() const noexcept { return m_graph; }

    // Objects of the machine. They are drawn where they stand.

    /// It is new to the machine.
    void AddObjectGraphics(const Object& object);
    /// It has another shape or another tool.
    void UpdateObjectGraphics(const Object& object);
    /// It has other colours.
    void UpdateObjectColours(const Object& object);
    void RemoveObjectGraphics(const Object& object);
    void RenameObject(const misc::vxstring& oldName, const misc::vxstring& newName);
    /// For another way to draw them, such as with edges. Toolpaths stay.
    void RebuildMachineGraphics();

    /// How a view is shown at first. Before there is a picture.
    void BeginView(std::uint32_t view, const ViewRecord& record) { m_records[view] = record; }

    // Groups of objects, in the view that the user works with

    [[nodiscard]] ObjectGroupVisualState GetObjectGroupVisualState(ObjectGroupType group) const;
    /// The state counts also for objects that come later.
    void SetObjectGroupVisualState(ObjectGroupType group, ObjectGroupVisualState state);
    [[nodiscard]] bool IsObjectGroupEnabled(ObjectGroupType group) const;
    [[nodiscard]] bool IsObjectGroupTransparent(ObjectGroupType group) const;
    [[nodiscard]] bool IsObjectGroupOpaque(ObjectGroupType group) const;

    /// Shows a single object in its own way. The state of its group then says how most of its kind are shown.
    void SetObjectVisualState(const Object& object, ObjectGroupVisualState state);
    [[nodiscard]] ObjectGroupVisualState GetObjectVisualState(const Object& object) const
    {
        return GetCurrentRecord().GetState(object);
    }
    /// Takes note of how most objects of the group are shown. Those that there are stay as they are.
    void RecordObjectGroupVisualState(ObjectGroupType group, ObjectGroupVisualState state);

    // When it is drawn. Without a picture, changes never wait.

    /// See RenderedSimulation.
    bool SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced);
    [[nodiscard]] bool GetAutomaticRendering() const;
    /// @throws whatever keeps the picture from being drawn. It waits until the next call then.
    void FlushGraphUpdates(bool isForced = false);
    /// The same for the simulation at its work, which goes on in any case: the handlers hear of what can't be drawn.
    void ShowWork(bool isForced = false);

    // How it is looked at

    void SetMachineMatrix(const Matrix& matrix);

    /// The view moves along with the tool, or with the workpiece, and shows nothing of the machine around it. Switching
    /// off a focus that is not on leaves the other one alone.
    void EnableToolFocus(bool isOn) { EnableFocus(ViewRecord::Focus::Tool, isOn); }
    void EnableWorkAreaFocus(bool isOn) { EnableFocus(ViewRecord::Focus::WorkArea, isOn); }
    [[nodiscard]] bool IsToolFocusEnabled() const { return GetCurrentRecord().focus == ViewRecord::Focus::Tool; }
    [[nodiscard]] bool IsWorkAreaFocusEnabled() const
    {
        return GetCurrentRecord().focus == ViewRecord::Focus::WorkArea;
    }
    /// Looks again at what each view follows, for the machine or the operation is another one.
    /// @param isNewScene has the view show all of it, also when it follows the same object as before
    void ReapplyFocus(bool isNewScene);
    /// A new job is seen as a whole.
    void TakeProgramme();

    /// Empty without a picture.
    [[nodiscard]] Box GetCurrentSceneBoundingBox() const;

    // What it shows beside the machine

    [[nodiscard]] bool IsShowWorkCoordinatePoint() const noexcept { return m_showsWorkCoordinatePoints; }
    void ShowWorkCoordinatePoint(bool shows);
    [[nodiscard]] bool IsShowMachineCenterPoint() const noexcept { return m_showsMachineCenterPoint; }
    void ShowMachineCenterPoint(bool shows);
    /// The user may switch it in the picture, too.
    [[nodiscard]] bool IsShowSimulationModeDisplay() const;
    void ShowSimulationModeDisplay(bool shows);

    /// Shows a table over the picture, whenever there is one.
    /// @param provider must outlive the picture, or be removed
    void AddInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& provider);
    void RemoveInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& provider);
    /// The moves around the current one, as a table in the picture.
    [[nodiscard]] vxRovanMoveListInformationProvider& GetMoveListDisplay() noexcept { return m_moveListDisplay; }

    /// These axes have arrows, for as long as somebody else keeps the marks.
    void AddAxisMarks(const std::shared_ptr<const rovan::AxisMarks>& marks);
    /// It is called when the user turns to another view, for as long as somebody else keeps it.
    void AddViewChangeListener(const std::shared_ptr<const std::function<void()>>& listener);

    /// Spindles that turn have arrows.
    /// @param find is asked for them when they are drawn after a change
    void SetTurningSpindles(std::function<std::vector<rovan::TurningSpindle>()> find);
    /// They turn otherwise, or other parts.
    void UpdateTurningSpindles() noexcept { m_areSpindlesStale = true; }

    /// Whether toolpaths stand out in the view that is being drawn.
    [[nodiscard]] bool GetNodeHighlightFlag() const;
    /// In the view that the user works with. Off, in all of them.
    void SetNodeHighlightFlag(bool isOn);

    [[nodiscard]] vxRovanMoveListInformation& GetMoveListInformation() noexcept { return m_moveList; }

    /// There is a new machine, whole but for what a job brings, or it has been edited.
    void AdoptMachine();
    /// The objects of the machine are about to go.
    void ForgetMachine();
    /// The programme has gone.
    void Forget() noexcept;

private:
    static constexpr std::uint32_t ViewCount = vxRovanGraphRepresentation::ViewCount;

    [[nodiscard]] std::uint32_t GetCurrentView() const;
    [[nodiscard]] std::uint32_t GetDrawnView() const;
    [[nodiscard]] ViewRecord& GetCurrentRecord() { return m_records[GetCurrentView()]; }
    [[nodiscard]] const ViewRecord& GetCurrentRecord() const { return m_records[GetCurrentView()]; }

    template <class Function>
    void ForEachObject(Function function) const;
    void ShowObject(const Object& object);
    void TellStates(const Object& object);
    void ShowGroup(ObjectGroupType group);

    void EnableFocus(ViewRecord::Focus focus, bool isOn);
    void ShowSurroundings(bool isShown);
    void ShowIfHidden(ObjectGroupType group);
    void Follow(std::uint32_t view, const Object* object);
    void FollowFocusObjects();
    bool TakeChangeOfFocus();
    void FinishFocusChange(bool fits);
    template <class Work>
    void TellOfFailure(const Work& draw) const;

    [[nodiscard]] std::vector<rovan::AxisArrow> GetAxisArrows() const;
    void TellOfViewChange() const;
    void ShowTurningSpindles();

    [[nodiscard]] bool HasValidTimes() const override;
    [[nodiscard]] std::optional<double> GetMachineAxisValue(const misc::vxstring& name) const override;

    Core& m_core;
    vxRovanGraphRepresentation* m_graph = nullptr;
    std::array<ViewRecord, ViewCount> m_records;
    bool m_isFocusStale = false; ///< there may be something else to follow
    Matrix m_machineMatrix;
    bool m_showsWorkCoordinatePoints = false;
    bool m_showsMachineCenterPoint = false;
    bool m_showsSimulationMode = true;
    std::vector<std::weak_ptr<const rovan::AxisMarks>> m_axisMarks;
    std::vector<std::weak_ptr<const std::function<void()>>> m_viewChangeListeners;
    std::function<std::vector<rovan::TurningSpindle>()> m_findTurningSpindles;
    bool m_areSpindlesStale = true;
    vxRovanMoveListInformation m_moveList{*this};
    vxRovanMoveListInformationProvider m_moveListDisplay{m_core, m_moveList};
    std::vector<mmedia::vxOpenGLSceneSheetFeeder*> m_providers{&m_moveListDisplay};
};

} // namespace shell
