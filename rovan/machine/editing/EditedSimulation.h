#pragma once

#include <rovan/machine/editing/axisarrows.h>
#include <rovan/machine/editing/vxRovanMDefNode.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <functional>
#include <memory>

namespace rovan
{
class mkdPolygonalGeometry;
}

/// The simulation, as far as those who edit its machine have to do with it.
///
/// They change the definition themselves, whose objects the simulation moves, shows and checks. Here they tell it so,
/// and ask for what the definition doesn't know.
class EditedSimulation
{
public:
    using Definition = misc::vxAutoPointer<rovan::vxRovanMachDef>;
    using Object = rovan::vxRovanMachDef::Object;
    using Matrix = rovan::vxRovanMachDef::Matrix;
    using Units = measures::vxMeasurable::Units;
    using VisibilityState = enum vxRovanMDefNode::VisibilityState;

    /// Keeps the simulation while it is worked with: handlers that hear of a change may end it.
    [[nodiscard]] virtual std::shared_ptr<const void> Hold() const = 0;

    /// The values of what is new.
    struct Defaults
    {
        misc::vxstring machineName; ///< as long as there is no machine
        Units units;                ///< those of the machine, if there is one
        bool usesStlColors;         ///< whether those in the files of parts count
    };
    [[nodiscard]] virtual Defaults GetEditingDefaults() const = 0;

    /// Null without a machine.
    [[nodiscard]] virtual Definition GetEditedMachine() const = 0;
    /// The same as it was when it was loaded, edited or saved last, without what the job has done to it.
    [[nodiscard]] virtual Definition GetMachineWithoutJob() const = 0;

    // The job on the machine

    [[nodiscard]] virtual bool IsOperationsLoaded() const = 0;
    /// Takes it off before a change with which it can't go on, and tells the handlers.
    virtual void UnloadJob() = 0;

    // Objects of the main tree

    /// It moves along with its parent from now on, stands where that puts it, and is checked and shown.
    /// @param parent null for a top-level object
    virtual void AddSimulatedObject(const Object& object, const Object& parent) = 0;
    /// The same for all that it carries.
    virtual void RemoveSimulatedObject(const misc::vxstring& name) = 0;
    /// Gives the object its new name wherever it goes by the old one, also in the definition.
    /// @param treeName see rovan::MachineTrees
    virtual void RenameObject(const Object& object, const misc::vxstring& newName, const misc::vxstring& treeName) = 0;

    virtual void OnShapeEdited(rovan::mkdPolygonalGeometry& part) = 0;

    /// Moves what the transform or mount adapter carries.
    virtual void ApplyTransform(const misc::vxstring& name, const Matrix& matrix) = 0;
    /// Places what the axis carries anew, also for the value that it has.
    virtual void ApplyAxisValue(const misc::vxstring& name, double value) = 0;
    /// How the machine is looked at.
    virtual void SetMachineMatrix(const Matrix& matrix) = 0;

    /// The groups of objects that must not touch each other are others.
    virtual void OnCollisionGroupsEdited() = 0;
    /// Ends each change of objects or magazines but for mere looks.
    virtual void OnMachineEdited() = 0;

    // The picture, also while there is none

    [[nodiscard]] virtual VisibilityState GetVisibilityState(const Object& object) const = 0;
    virtual void SetVisibilityState(const Object& object, VisibilityState state) = 0;
    /// Takes note of how the housing as a whole is shown by now.
    virtual void RecordHousingState(VisibilityState state) = 0;
    /// The object has other colours.
    virtual void UpdateObjectColours(const Object& object) = 0;
    /// The same for its own colours. While it collides, that is still seen.
    virtual void UpdateOwnColours(const Object& object) = 0;
    virtual void SetNodeHighlightFlag(bool highlightsToolpaths) = 0;
    /// Shows an arrow at each of these axes, for as long as the marks are kept.
    virtual void AddAxisMarks(const std::shared_ptr<const rovan::AxisMarks>& marks) = 0;
    /// It is called when the user turns to another view, for as long as it is kept.
    virtual void AddViewChangeListener(const std::shared_ptr<const std::function<void()>>& listener) = 0;
    /// Shows what has changed.
    virtual void FlushGraphUpdates() = 0;

    // The verifier, which shows stocks and colours cuts

    [[nodiscard]] virtual bool IsVerifierEnabled() const = 0;
    virtual void RefreshToolColours() = 0;
    /// Names that are no stock's are left out.
    virtual void HighlightVerificationObject(bool isOn, const misc::vxstring& name) = 0;

protected:
    ~EditedSimulation() = default;
};
