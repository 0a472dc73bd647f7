#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/v2xml/vxV2XMLWriter.h>
#include <rovan/shell/core/MachineUser.h>
#include <rovan/shell/core/vxRovanMachineDefinitionHolder.h>

class vxIMachineStream;
class vxIProgressDialogHandler;
class vxRovanNotificationDispatcher;
class vxRovanProcLoadMachineDefinition;

/// Brings a machine into the simulation, changes it there as a whole, and saves it.
///
/// What fails while a machine is set up leaves the simulation without one: neither half a machine nor the old one.
class MachineLoading
{
public:
    using Units = vxRovanMachineDefinitionHolder::Units;

    /// All must live as long as this object.
    struct Simulation
    {
        vxRovanMachineDefinitionHolder& holder;
        rovan::vxMachineKinematicsProcessor& processor;
        const vxRovanNotificationDispatcher& dispatcher;
        MachineUser* user = nullptr; ///< null for a machine that nobody uses
    };

    explicit MachineLoading(const Simulation& simulation);

    /// @throws exceptions::vxRovanException 8 for a stream without a name, 28 for a machine that can't be set up, 9 and
    /// 16 for errors that nobody knows; and what the process throws
    void LoadMachineDefinition(vxRovanProcLoadMachineDefinition& process);

    /// The handlers hear that the job is gone when it begins, and of a new machine when it ends.
    void SetEditMode(bool isOn);

    /// Goes on to edit an empty machine.
    void NewMachineDefinition();

    /// Saves the machine without the loaded job, in its own units. The holder goes by the new name when that is done.
    /// @throws misc::vxException when it fails; all files are then as they were
    void SaveMachineDefinition(const misc::vxstring& path);
    /// The holder keeps its file name, if it has one.
    void SaveMachineDefinition(vxIMachineStream& stream);
    /// Saves this machine, or a copy that somebody has changed, likewise, and leaves the holder as it is.
    void WriteMachineDefinition(const rovan::vxRovanMachDef& definition, vxIMachineStream& stream,
                                rovan::vxV2XMLWriter::Format format) const;

    /// The axes keep their places.
    void ChangeDisplayUnits(Units units);
    /// Takes back what programmes have changed.
    void RestoreUnits();

    /// Changes the name also where the machine refers to the object by it.
    /// @param treeName see MachineTrees
    /// @throws vxRovanMachDefSemanticException 48 when the name is taken
    void RenameObject(const rovan::vxRovanMachDef::Object& object, const misc::vxstring& newName,
                      const misc::vxstring& treeName);

private:
    using AxisValues = MachineUser::AxisValues;

    void PrepareForLoading(const misc::vxstring& fileName);
    void TakeMachine(vxRovanProcLoadMachineDefinition& process, vxIProgressDialogHandler& progress);
    void SetUpFromMachineDefinition();
    [[nodiscard]] AxisValues StartScripts(vxIProgressDialogHandler& progress);
    void PutInPlace(const AxisValues& values);
    void ApplyInitialAxisValues(const AxisValues& values);
    void ClearMachineData();
    void DropMachine();
    void SetUnits(Units units);

    template <class Action>
    void OrDropMachine(Action action);

    vxRovanMachineDefinitionHolder& m_holder;
    rovan::vxMachineKinematicsProcessor& m_processor;
    const vxRovanNotificationDispatcher& m_dispatcher;
    MachineUser m_nobody;
    MachineUser& m_user;
};
