/*
 * Implements the editing interface by forwarding to the simulation: plain questions and view calls
 * are answered inline, while edits that touch several parts are in the source file. It owns
 * neither the machine nor the job; it reaches them through the core and the two loading classes,
 * so each call sees the machine that is current at that moment.
 */
#pragma once

#include <rovan/machine/editing/EditedSimulation.h>
#include <rovan/shell/loading/ProgrammeLoading.h>

namespace shell
{

/// Lets the simulation follow when the host edits its machine.
class EditedMachine final : public EditedSimulation
{
public:
    EditedMachine(Core& core, const Navigation::Rooms& rooms, MachineLoading& machineLoading,
                  ProgrammeLoading& programmeLoading)
        : m_core(core), m_rooms(rooms), m_machineLoading(machineLoading), m_programmeLoading(programmeLoading)
    {
    }

    // The caller gets an untyped handle from the facade, which it can only keep or let go.
    [[nodiscard]] std::shared_ptr<const void> Hold() const override { return m_core.facade.Hold(); }
    [[nodiscard]] Defaults GetEditingDefaults() const override;
    [[nodiscard]] Definition GetEditedMachine() const override { return m_core.machine.GetMachineDefinition(); }
    // Edits made in edit mode don't show here until that mode ends or the machine is saved, since
    // OnMachineEdited leaves the copy alone meanwhile.
    [[nodiscard]] Definition GetMachineWithoutJob() const override { return m_core.machine.GetSimulationCopy(); }

    // Needs a programme to be there, though its operations may be empty; UnloadJob relies on this
    // to do nothing without a job.
    [[nodiscard]] bool IsOperationsLoaded() const override { return !m_core.programme->operations->Empty(); }
    void UnloadJob() override;

    void AddSimulatedObject(const Object& object, const Object& parent) override;
    void RemoveSimulatedObject(const misc::vxstring& name) override;
    void RenameObject(const Object& object, const misc::vxstring& newName, const misc::vxstring& treeName) override;
    void OnShapeEdited(rovan::mkdPolygonalGeometry& part) override;
    void ApplyTransform(const misc::vxstring& name, const Matrix& matrix) override;
    void ApplyAxisValue(const misc::vxstring& name, double value) override;
    // Goes to the view alone: no object is moved in the processor and no collision is checked
    // again.
    void SetMachineMatrix(const Matrix& matrix) override { m_rooms.view.SetMachineMatrix(matrix); }
    void OnCollisionGroupsEdited() override;
    void OnMachineEdited() override;

    [[nodiscard]] VisibilityState GetVisibilityState(const Object& object) const override;
    void SetVisibilityState(const Object& object, VisibilityState state) override;
    void RecordHousingState(VisibilityState state) override;
    void UpdateObjectColours(const Object& object) override;
    void UpdateOwnColours(const Object& object) override;
    void SetNodeHighlightFlag(bool highlightsToolpaths) override;
    void AddAxisMarks(const std::shared_ptr<const rovan::AxisMarks>& marks) override
    {
        m_rooms.view.AddAxisMarks(marks);
    }
    void AddViewChangeListener(const std::shared_ptr<const std::function<void()>>& listener) override
    {
        m_rooms.view.AddViewChangeListener(listener);
    }
    void FlushGraphUpdates() override { m_rooms.view.ShowWork(); }

    [[nodiscard]] bool IsVerifierEnabled() const override;
    void RefreshToolColours() override;
    void HighlightVerificationObject(bool isOn, const misc::vxstring& name) override;

private:
    // The core and both loading classes are held by reference, so they must outlive this object.
    Core& m_core;
    Navigation::Rooms m_rooms;
    MachineLoading& m_machineLoading;
    ProgrammeLoading& m_programmeLoading;
};

} // namespace shell
