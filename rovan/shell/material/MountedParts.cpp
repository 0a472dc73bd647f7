/*
 * Puts parts of magazines on mount points and takes them off again, in the machine definition and
 * in the kinematics processor alike. Change compares the wanted list with m_mounted, which Mount
 * and TakeOff keep up to date, and touches just the difference. Clear and Leave go by the
 * definition's own list of objects to clear instead, so they also reach what m_mounted doesn't
 * name.
 */
#include <rovan/shell/material/MountedParts.h>

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mountedobjects.h>
#include <rovan/machine/query/mounting.h>

#include <algorithm>

namespace shell
{
namespace
{

using Object = rovan::vxRovanMachDef::Object;

/// What is new there takes up its place.
void PlaceChildren(const Object& carrier)
{
    if (dynamic_cast<const rovan::mkdCoordinateTransform*>(carrier.Get()) != nullptr)
        carrier->SetTransform(carrier->GetTransform());
}

} // namespace

void MountedParts::Change(const Mountings& mountings)
{
    // Goes through a copy, since TakeOff erases from m_mounted while the loop runs.
    for (const Mounting& mounting : Mountings(m_mounted))
        if (std::ranges::find(mountings, mounting) == mountings.end())
            TakeOff(mounting);
    // A part that stood on one taken off above has lost its objects with it. Forgotten here, it is
    // mounted anew below if it is still wanted.
    std::erase_if(m_mounted, [this](const Mounting& mounting) { return !IsWhole(mounting); });

    for (const Mounting& mounting : mountings)
        if (std::ranges::find(m_mounted, mounting) == m_mounted.end())
            Mount(mounting);
}

bool MountedParts::Has(const Mountings& mountings) const
{
    // The order doesn't matter: A and B match B and A, but not A alone.
    return std::ranges::is_permutation(m_mounted, mountings);
}

/// A part goes with the one on which it stands.
bool MountedParts::IsWhole(const Mounting& mounting) const
{
    return GetMountedObjects(GetMachine(), mounting.mountPoint, mounting.object).size() ==
           GetMachine().GetTree(mounting.object).GetRoot().GetChildren().size();
}

void MountedParts::Mount(const Mounting& mounting)
{
    rovan::vxRovanMachDef& machine = GetMachine();
    const Object carrier = machine.GetKinematicObject(mounting.mountPoint);
    try
    {
        rovan::vxRovanMachDefHelper::AddSubDefinition(machine, mounting.mountPoint, mounting.object);
        for (const auto& [object, parent] : machine.GetTreeTopDown(mounting.object))
            m_core.processor.AddObject(object, parent ? parent : carrier);
    }
    catch (...)
    {
        // The mounting isn't in m_mounted yet, so this just removes the objects that were added
        // before the failure.
        TakeOff(mounting);
        throw;
    }
    PlaceChildren(carrier);
    m_mounted.push_back(mounting);
}

void MountedParts::TakeOff(const Mounting& mounting)
{
    Remove(GetMountedObjects(GetMachine(), mounting.mountPoint, mounting.object));
    std::erase(m_mounted, mounting);
}

void MountedParts::Clear()
{
    m_mounted.clear();
    for (const misc::vxstring& name : std::vector(GetMachine().GetObjectsToClear()))
        if (m_core.processor.GetObjectMap().contains(name))
            m_core.processor.RemoveChildren(name);
    GetMachine().ClearListedObjects();
}

void MountedParts::Leave()
{
    Clear();
    for (const auto& [object, parent] : GetMachine().ReturnReplaced())
        m_core.processor.AddObject(object, parent);
    for (const misc::vxstring& name : GetMachine().GetObjectsToClear())
        if (GetMachine().ContainsObjectInTree(name, {}))
            PlaceChildren(GetMachine().GetKinematicObject(name));
}

void MountedParts::Remove(const std::vector<Object>& objects)
{
    for (const Object& object : objects)
    {
        // After a failed Mount the processor may know fewer objects than the definition does.
        if (m_core.processor.GetObjectMap().contains(object->GetName()))
            m_core.processor.RemoveObject(object->GetName());
        GetMachine().RemoveObject(object);
    }
}

} // namespace shell
