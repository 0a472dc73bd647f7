/*
 * Writes and reads a whole simulation: its operations first, then workpieces, stocks, the toolpath
 * graphic and fixtures, and at the end what the operations have in common. One ListAll serves both
 * directions, with the programme passed beside the simulation because it is read into an object of
 * its own. Read fills local objects, adds warnings about lost data, and hands over the result as
 * its last step.
 */
#include <rovan/simulationfile/simulationrecords.h>

#include <rovan/simulationfile/commandrecords.h>
#include <rovan/simulationfile/graphicrecords.h>
#include <rovan/simulationfile/meshlist.h>
#include <rovan/simulationfile/operationrecords.h>
#include <rovan/simulationfile/synchronizationrecords.h>

#include <cadcam/streams/postedrecords.h>

namespace
{

using cadcam::Property;
using cadcam::Record;
using cadcam::RecordReader;
using cadcam::RecordWriter;
using Simulation = vxRovanSimulation;
using Programme = vxRovanOperationsProgramme;

// Units and the initial position may be absent, and go through the archive as optionals.
// ToOptional copies the value out of the pointer, and ToPointer makes a new object from it; an
// empty one stays empty in both directions.
template <class T>
std::optional<T> ToOptional(const misc::vxAutoPointer<T>& value)
{
    return value ? std::optional<T>(*value) : std::nullopt;
}

template <class T>
misc::vxAutoPointer<T> ToPointer(const std::optional<T>& value)
{
    return value ? misc::MakeAutoPointer<T>(*value) : nullptr;
}

void ListNamedMeshes(auto& archive, Record<Simulation> auto& simulation, auto getter, auto setter)
{
    // Decided at compile time, because each archive fits only one overload of ListMeshes: a reader
    // needs a list that it can fill, which the setter then passes on, while a writer takes what
    // the getter returns.
    if constexpr (std::remove_reference_t<decltype(archive)>::IsReading)
    {
        Simulation::NamedMeshes meshes;
        ListMeshes(archive, meshes);
        std::invoke(setter, simulation, meshes);
    }
    else
        ListMeshes(archive, std::invoke(getter, simulation));
}

/// What all operations have in common.
void ListProgramme(auto& archive, Record<Programme> auto& programme)
{
    archive.Since(369, Property(programme, &Programme::GetSynchronizationData, &Programme::SetSynchronizationData));
    archive.Since(392,
                  Property(
                      programme,
                      [](const Programme& from) { return ToOptional(from.GetUnits()); },
                      [](Programme& to, const auto& units) { to.SetUnits(ToPointer(units)); }),
                  Property(
                      programme,
                      [](const Programme& from) { return ToOptional(from.GetInitialPosition()); },
                      [](Programme& to, const auto& position) { to.SetInitialPosition(ToPointer(position)); }));
    archive.Since(562,
                  Property(programme, &Programme::GetGlobalTools, &Programme::SetGlobalTools),
                  Property(programme, &Programme::GetGlobalTransforms, &Programme::SetGlobalTransforms));
    archive.Since(711, Property(programme, &Programme::GetInitializationBlock, &Programme::SetInitializationBlock));
    // Warnings are in files from 933 to 941 and again from 946 on. A file of 942 to 945 has none,
    // so reading them there would take bytes that belong to something else.
    if (archive.IsSince(946) || (archive.GetVersion() >= 933 && archive.GetVersion() <= 941))
        archive(Property(programme, &Programme::GetWarningMessages, &Programme::SetWarningMessages));
}

void ListAll(auto& archive, Record<Simulation> auto& simulation, Record<Programme> auto& programme)
{
    archive(Property(programme, &Programme::GetOperations, &Programme::SetOperations));
    ListNamedMeshes(archive, simulation, &Simulation::GetWorkpieces, &Simulation::SetWorkpieces);
    ListNamedMeshes(archive, simulation, &Simulation::GetStocks, &Simulation::SetStocks);
    archive(Property(simulation, &Simulation::GetToolpathGraphic, &Simulation::SetToolpathGraphic));
    // Fixtures came with version 238. They stand between the graphic and the common data, so an
    // older file goes straight on to the latter.
    if (archive.IsSince(238))
        ListNamedMeshes(archive, simulation, &Simulation::GetFixtures, &Simulation::SetFixtures);
    ListProgramme(archive, programme);
}

} // namespace

void Write(RecordWriter& writer, const Simulation& simulation)
{
    ListAll(writer, simulation, simulation.GetOperationsProgramme());
}

void Read(RecordReader& reader, Simulation& simulation)
{
    // Read into a local simulation, so that an exception on the way leaves the caller's object
    // untouched.
    Simulation whole;
    Programme programme({});
    ListAll(reader, whole, programme);
    Programme::Texts warnings = programme.GetWarningMessages();
    // The reader knows what was lost only once everything is read, so this has to follow ListAll.
    // The notes go behind the warnings that the file itself holds.
    for (const cadcam::LostData lost : reader.GetLostData())
        warnings.push_back(GetText(lost));
    programme.SetWarningMessages(warnings);
    whole.SetOperationsProgramme(programme);
    simulation = whole;
}
