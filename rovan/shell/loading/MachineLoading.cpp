/*
 * Brings machines into the simulation and takes them out, and also handles edit mode, saving,
 * units and renaming. A load first removes the job and the old machine, then parses, scales, hands
 * the machine to the processor and the collision check, runs its scripts and sets the axes before
 * the user adopts it. Handlers can replace the machine while a load is under way, so the holder's
 * pointer is compared again after they have run. A change of units repeats the same set-up on the
 * machine already held. When loading or rescaling fails, the machine is dropped.
 */
#include <rovan/shell/loading/MachineLoading.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/references.h>
#include <rovan/machine/query/scaletounits.h>
#include <rovan/machine/query/withoutjob.h>
#include <rovan/machine/scripts/ScriptWatch.h>
#include <rovan/machine/v2xml/SavedFiles.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/shell/loading/collisionpairs.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>

#include <misc/core/statederrors.h>
#include <misc/files/vxFileName.h>
#include <misc/messages/codes.h>

#include <algorithm>

using rovan::vxRovanMachDef;

namespace
{

using exceptions::vxRovanException;

/// Errors end with what they mean to the user.
vxRovanException::MessageBits NotLoaded(vxRovanException::MessageBits reason)
{
    reason.emplace_back(codes::MachineDefinitionNotLoaded, u"Machine definition could not be loaded!");
    return reason;
}

// Pairs the name of each axis with its present value. Loading takes this as the starting point for
// scripts, and SetUnits as the place to which the axes return.
MachineUser::AxisValues GetAxisValues(const vxRovanMachDef& machine)
{
    using namespace rovan::vxRovanMachDefHelper;
    MachineUser::AxisValues values;
    for (const misc::vxstring& name : CollectNamesOfKind(machine.GetNameMap(), AxisKinds))
        values.emplace_back(name, vxRovanMachDef::GetObject<rovan::mkdAxis>(name, machine.GetNameMap())->GetValue());
    return values;
}

} // namespace

// Without a user, m_nobody takes the calls, so the methods need no test for null.
MachineLoading::MachineLoading(const Simulation& simulation)
    : m_holder(simulation.holder),
      m_processor(simulation.processor),
      m_dispatcher(simulation.dispatcher),
      m_user(simulation.user != nullptr ? *simulation.user : m_nobody)
{
}

template <class Action>
void MachineLoading::OrDropMachine(Action action)
{
    try
    {
        misc::WithStatedErrors(action);
    }
    catch (const misc::vxException&)
    {
        // All three handlers drop the machine before the error leaves. The first two pass it on as
        // it is; only what has neither type is replaced, since it carries no text for the user.
        DropMachine();
        throw;
    }
    catch (const std::exception&)
    {
        DropMachine();
        throw;
    }
    catch (...)
    {
        DropMachine();
        throw vxRovanException(
            codes::UnknownXmlException,
            NotLoaded({{codes::UnknownXmlException, u"Unknown exception by reading and parsing the XML file. "}}));
    }
}

void MachineLoading::LoadMachineDefinition(vxRovanProcLoadMachineDefinition& process)
{
    rovan::vxPluginNotificationPreservingProgressHandlerDecorator progress(m_dispatcher, process.GetProgressHandler());
    // Lives until the method ends, also by an exception, so it covers the removal of the old
    // machine as well as the set-up of the new one.
    const std::unique_ptr<MachineUser::Scope> heldPicture = m_user.HoldPicture();
    PrepareForLoading(process.GetFileNameStream()->GetFileName());
    OrDropMachine([&] { TakeMachine(process, progress); });
}

void MachineLoading::PrepareForLoading(const misc::vxstring& fileName)
{
    // The job goes before the machine it stands on. All this happens before the name is checked,
    // so an empty path also leaves the simulation without a machine.
    m_user.UnloadSimulation();
    DropMachine();
    m_dispatcher.NotifyMachineDefinitionInvalidated();
    if (fileName.empty())
        throw vxRovanException(codes::NoMachineDefinitionPath,
                               NotLoaded({{codes::NoMachineDefinitionPath,
                                           u"Machine Definition file path is not determined in the settings file."},
                                          {0, u"\n"}}));
}

void MachineLoading::TakeMachine(vxRovanProcLoadMachineDefinition& process, vxIProgressDialogHandler& progress)
{
    constexpr unsigned int SettingUp = 181;
    process.Load(m_holder.GetUseStlColor(), m_holder.GetMachineGeometriesFolderPath(), &progress);
    rovan::WriteToLog(u"vxRovanShell::after LoadMachineDefinition");
    progress.SetInfo(rovan::Messages::GetMsg(u"vxRovan", SettingUp));
    // PrepareForLoading has left the holder empty, so a machine found here can only have been set
    // during the load. The one just loaded wins, and the other is removed together with its job.
    if (m_holder.GetMachineDefinition()) // a handler has brought another one meanwhile, perhaps with a job
    {
        m_dispatcher.NotifyMachineDefinitionInvalidated();
        m_user.UnloadSimulation();
        DropMachine();
    }
    m_holder.SetMachineDefinition(process.GetMachineDefinition());
    m_holder.SetFileName(process.GetFileNameStream()->GetFileName());
    // A programme may have changed the display units for the previous machine; this one starts in
    // those the host chose. If it chose none, the machine keeps its own and is not scaled.
    m_holder.RestoreDisplayUnits();
    if (m_holder.GetDisplayUnits())
        rovan::vxRovanMachDefHelper::ScaleToUnits(*m_holder.GetMachineDefinition(), *m_holder.GetDisplayUnits());
    SetUpFromMachineDefinition();
    const AxisValues values = StartScripts(progress);
    if (m_holder.GetMachineDefinition() != process.GetMachineDefinition())
        return; // a handler has brought another one while scripts ran, and that stays
    PutInPlace(values);
    rovan::WriteToLog(u"vxRovanShell::after AfterLoadMachineDefinition");
    std::vector<misc::vxstring> warnings = process.GetWarnings();
    if (m_user.ChecksCollisions() && process.GetMachineDefinition()->GetCollisionGroups().empty())
        warnings.emplace_back(
            u"No parts are checked against each other, since the machine's file has no collcheck that names some.");
    // The machine is compared anew for each text, since a listener may replace it while being
    // told. The comparison stands before AddWarning, or the text would land in the list of the
    // other machine. A text that is already there is not announced again.
    for (const misc::vxstring& text : warnings)
        if (m_holder.GetMachineDefinition() == process.GetMachineDefinition() && m_holder.AddWarning(text))
            m_dispatcher.NotifyWarningMessage({rovan::LoadWarning, text});
}

/// The machine stands in the units in which it is to be simulated.
void MachineLoading::SetUpFromMachineDefinition()
{
    // The copy is taken before the processor gets the machine and starts to move its objects.
    // After a change of units this also brings the copy into the new ones.
    m_holder.RenewSimulationCopy();
    vxRovanMachDef& machine = *m_holder.GetMachineDefinition();
    m_user.SetMachineMatrix(machine.GetViewTransform());
    m_processor.SetMachineDefinition(machine);
    if (m_user.ChecksCollisions())
    {
        CheckCollisionPairs(machine);
        m_user.TakeCollisionGroups(m_holder.GetMachineDefinition());
    }
}

/// They stay with the machine when its units change.
/// @returns where they let the axes start
MachineLoading::AxisValues MachineLoading::StartScripts(vxIProgressDialogHandler& progress)
{
    // Kept to tell, after the scripts are installed, whether the holder still has this machine; if
    // not, OnMachineLoaded is not called, and TakeMachine stops after the same comparison.
    const vxRovanMachineDefinitionHolder::Definition machine = m_holder.GetMachineDefinition();
    const rovan::ScriptWatch stopsScripts(&progress);
    m_user.InstallMovePreprocessors(machine->GetPreprocessorDefinitions());
    AxisValues values = GetAxisValues(*machine);
    if (m_holder.GetMachineDefinition() == machine)
        m_user.OnMachineLoaded(values);
    progress.Close();
    return values;
}

void MachineLoading::PutInPlace(const AxisValues& values)
{
    try
    {
        ApplyInitialAxisValues(values);
        rovan::vxRovanMachDefHelper::ClearDanglingWireTools(*m_holder.GetMachineDefinition());
    }
    catch (const misc::vxException& error)
    {
        // The cause is attached to the new error. Both callers run inside OrDropMachine, which
        // then drops the machine.
        throw vxRovanException(codes::CantLoadMachineDefinitionFile,
                               NotLoaded({{codes::CantLoadMachineDefinitionFile,
                                           u"Error(s) occurred by loading the machine definition file! "}}),
                               &error);
    }
    catch (...)
    {
        throw vxRovanException(
            codes::UnknownExceptionOccurred,
            NotLoaded({{codes::UnknownExceptionOccurred,
                        u"vxRovanShell::AfterLoadMachineDefinition, Unknown Exception occurred! "}}));
    }
    // Stands outside the try block, so what it raises reaches the caller with its own text instead
    // of the general one above.
    m_user.AdoptMachine();
}

/// An axis that can't start where it should stays where it is, and the others start all the same.
void MachineLoading::ApplyInitialAxisValues(const AxisValues& values)
{
    m_processor.BeginUpdate();
    for (const auto& [name, value] : values)
        try
        {
            m_processor.SetAxisValue(name, value, true);
        }
        catch (const misc::vxException& error)
        {
            rovan::WriteToLog(u"The axis " + name + u" can't start where it should: " + error.GetMessageWithHistory());
        }
    m_processor.EndUpdate();
}

void MachineLoading::ClearMachineData()
{
    // The definition stays in the holder and the scripts stay installed. SetUnits depends on that,
    // as it scales and sets up the same machine again.
    m_user.ForgetMachine();
    m_processor.Clear();
}

void MachineLoading::DropMachine()
{
    // The processor works on the objects of the definition itself, so it is cleared before the
    // holder lets the definition go.
    ClearMachineData();
    m_user.InstallMovePreprocessors({});
    m_holder.SetMachineDefinition(nullptr);
}

/// Handlers may change the mode themselves, so it holds before they hear of it.
void MachineLoading::SetEditMode(bool isOn)
{
    if (isOn == m_holder.IsInEditMode())
        return;
    if (isOn)
    {
        m_user.UnloadSimulation();
        // Set once the job is gone and before listeners hear of it, so a handler that asks for the
        // mode gets the new answer.
        m_holder.SetIsInEditMode(true);
        m_dispatcher.NotifyToolPathInvalidated();
        return;
    }
    if (!m_holder.GetMachineDefinition())
    {
        m_holder.SetIsInEditMode(false); // a load has failed meanwhile: there is no machine to tell of
        return;
    }
    // Edits made meanwhile did not reach the copy, so it is renewed before listeners and the user
    // turn to the machine.
    m_holder.RenewSimulationCopy();
    m_holder.SetIsInEditMode(false);
    try
    {
        m_dispatcher.NotifyNewMachineDefinitionLoaded();
        m_user.AdoptMachine();
    }
    catch (...)
    {
        m_holder.SetIsInEditMode(true); // to be left once more
        throw;
    }
}

void MachineLoading::NewMachineDefinition()
{
    // Takes the job away if edit mode was off; if it was already on, this does nothing. The new
    // machine has no copy without the job until the mode ends or it is saved.
    SetEditMode(true);
    DropMachine();
    const auto machine = misc::MakeAutoPointer<vxRovanMachDef>(measures::vxUnitsFactory::Metric, false);
    machine->SetName(m_holder.GetDefaultMachineName());
    m_holder.SetMachineDefinition(machine);
    if (m_user.ChecksCollisions())
        m_user.TakeCollisionGroups(machine);
    m_dispatcher.NotifyMachineDefinitionInvalidated();
}

void MachineLoading::SaveMachineDefinition(const misc::vxstring& path)
{
    if (misc::vxFileName(path, false).GetName().empty()) // else it would be a hidden file, beside whatever is there
        rovan::ThrowNotWritable(path);
    vxIMachineStream stream(path);
    // The path is recorded only after writing has succeeded; if that raises, the machine keeps the
    // name it had.
    SaveMachineDefinition(stream);
    m_holder.SetFileName(path);
}

void MachineLoading::SaveMachineDefinition(vxIMachineStream& stream)
{
    WriteMachineDefinition(*m_holder.GetMachineDefinition(), stream, rovan::vxV2XMLWriter::Format::Newest);
    // A machine that already has a file keeps that name when it is written to another stream; only
    // a new one takes the stream's.
    if (m_holder.GetFileName().empty())
        m_holder.SetFileName(stream.OpenDefinitionFile()->GetFileName());
    m_holder.RenewSimulationCopy();
}

void MachineLoading::WriteMachineDefinition(const vxRovanMachDef& definition, vxIMachineStream& stream,
                                            rovan::vxV2XMLWriter::Format format) const
{
    // Writes from a copy, so that neither the job nor the units of display get into the file, and
    // the reordering of scripts below leaves the simulated machine as it is.
    const auto machine = rovan::vxRovanMachDefHelper::CopyWithoutJob(definition, m_holder.GetOwnUnits());
    std::vector<rovan::vxPreprocessorRecord> scripts = machine->GetPreprocessorDefinitions();
    // Moves the inserters to the end and keeps the order within both groups: inserter A, B,
    // inserter C, D becomes B, D, A, C.
    std::ranges::stable_partition(
        scripts, [](const auto& script) { return script.type != rovan::vxPreprocessorRecord::Inserter; });
    machine->SetPreprocessorDefinitions(std::move(scripts));
    rovan::vxV2XMLWriter(stream, *machine).Write(format);
}

void MachineLoading::ChangeDisplayUnits(Units units)
{
    // The holder takes the units only if the host has chosen some; the machine itself is scaled in
    // either case.
    m_holder.ChangeDisplayUnits(units);
    SetUnits(units);
}

void MachineLoading::RestoreUnits()
{
    // Both fall back on what was fixed at the start: the display units on the host's choice, the
    // machine on that choice or else on the units in which it came.
    m_holder.RestoreDisplayUnits();
    SetUnits(m_holder.GetOwnUnits());
}

void MachineLoading::SetUnits(Units units)
{
    const vxRovanMachineDefinitionHolder::Definition machine = m_holder.GetMachineDefinition();
    // Without a machine, or with one already in these units, nothing is torn down.
    if (!machine || machine->GetUnits() == units)
        return;
    OrDropMachine(
        [&]
        {
            ClearMachineData();
            rovan::vxRovanMachDefHelper::ScaleToUnits(*machine, units);
            SetUpFromMachineDefinition();
            // The values are read after the scaling, so they are in the new units, and before the
            // axes are set again.
            PutInPlace(GetAxisValues(*machine));
        });
}

void MachineLoading::RenameObject(const vxRovanMachDef::Object& object, const misc::vxstring& newName,
                                  const misc::vxstring& treeName)
{
    vxRovanMachDef& machine = *m_holder.GetMachineDefinition();
    // A copy of the name, needed after SetName has changed the object's own.
    const misc::vxstring oldName = object->GetName();
    machine.RenameObjectEntry(oldName, newName, treeName);
    object->SetName(newName);
    rovan::vxRovanMachDefHelper::RenameReferences(machine, oldName, newName, treeName);
    // With a tree name the change ends in the definition and its references; the processor and the
    // user are told only of renames without one.
    if (!treeName.empty())
        return;
    m_processor.RenameObject(oldName, newName);
    m_user.OnObjectRenamed(oldName, newName);
}
