#pragma once

#include <rovan/operations/movelist/vxRovanMoveListInformation.h>
#include <rovan/shell/core/Core.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

namespace shell
{

/// Knows how the machine is to be shown, and shows it if there is a picture. Without one it keeps what it is told until
/// there is.
class View final : private MoveListSource
{
public:
    using Object = rovan::mkdKinematicObject;
    using Matrix = Object::Matrix;

    explicit View(Core& core) : m_core(core) {}

    /// @param graph null for none
    void SetGraphRepresentation(vxRovanGraphRepresentation* graph) { m_graph = graph; }
    [[nodiscard]] vxRovanGraphRepresentation* GetGraphRepresentation() const noexcept { return m_graph; }

    // Objects of the machine

    /// It is new to the machine.
    void AddObjectGraphics(const Object& object);
    /// It has another shape or another tool.
    void UpdateObjectGraphics(const Object& object);
    void RemoveObjectGraphics(const Object& object);
    /// It has moved; so do markers on it, and a view that looks at it.
    void MoveObject(const Object& object, const Matrix& transform);
    void RebuildMachineGraphics();

    // Groups of objects

    [[nodiscard]] ObjectGroupVisualState GetObjectGroupVisualState(ObjectGroupType group) const;
    /// @param storesOnly leaves the picture as it is
    void SetObjectGroupVisualState(ObjectGroupType group, ObjectGroupVisualState state, bool storesOnly = false);
    /// As workpieces and stocks were shown when the simulation began; those that come get it again.
    [[nodiscard]] ObjectGroupVisualState GetStoredVisualState(ObjectGroupType group) const;

    // When it is drawn. Without a picture, changes never wait.

    /// See RenderedSimulation.
    bool SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced);
    [[nodiscard]] bool GetAutomaticRendering() const;
    void FlushGraphUpdates(bool isForced = false);

    // How it is looked at

    void SetMachineMatrix(const Matrix& matrix);
    /// Looks again at what each view follows, for the machine or the operation is another one.
    /// @param resetsNames looks for it anew
    void ReapplyFocus(bool resetsNames);

    // Markers of work coordinate points

    [[nodiscard]] bool IsShowWorkCoordinatePoint() const noexcept { return m_showsWorkCoordinatePoints; }
    /// Also puts them where the current operation has them.
    void ShowWorkCoordinatePoint(bool shows);
    /// They follow the current move.
    void UpdateWorkCoordinatePointTransforms();

    [[nodiscard]] vxRovanMoveListInformation& GetMoveListInformation() noexcept { return m_moveList; }

    /// There is a new machine, whole but for what a job brings.
    void AdoptMachine();
    /// The machine has gone.
    void ForgetMachine();
    /// The programme has gone.
    void Forget();
    /// The simulation starts again: keeps how workpieces and stocks are shown.
    void Rewind();

private:
    [[nodiscard]] bool HasValidTimes() const override;
    [[nodiscard]] std::optional<double> GetMachineAxisValue(const misc::vxstring& name) const override;

    Core& m_core;
    vxRovanGraphRepresentation* m_graph = nullptr;
    bool m_showsWorkCoordinatePoints = false;
    vxRovanMoveListInformation m_moveList{*this};
};

} // namespace shell
