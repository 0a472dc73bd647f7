/*
 * Saves a simulation together with its machine in one checksummed file, and loads it again. The
 * simulation comes first and the machine files follow it, so loading reads them in the same order
 * from one stream.
 */
#include <rovan/simulationfile/WholeSimulation.h>

#include <rovan/machine/v2xml/documentfiles.h>
#include <rovan/simulationfile/ChecksummedStream.h>
#include <rovan/simulationfile/machinefiles.h>
#include <rovan/simulationfile/vxRovanDeserializer.h>
#include <rovan/simulationfile/vxRovanSerializer.h>

#include <misc/files/vxStdInputStream.h>

void SaveWholeSimulation(const vxRovanSimulation& simulation, const misc::vxstring& machine, const misc::vxstring& path)
{
    ChecksummedStream stream(path);
    vxRovanSerializer(stream) << simulation;
    cadcam::RecordWriter writer(stream);
    WriteMachineFiles(writer, machine);
    stream.Commit();
}

WholeSimulation LoadWholeSimulation(const misc::vxstring& path)
{
    misc::vxStdInputStream stream(path);
    WholeSimulation whole;
    vxRovanDeserializer(stream) >> whole.simulation;
    cadcam::RecordReader reader(stream, cadcam::NewestStreamVersion);
    const FollowingFiles files = FindMachineFiles(reader);
    if (files == FollowingFiles::None)
        return whole;
    // Checked before the first machine file is unpacked, so that a damaged file leaves nothing in
    // the folder. The check opens the path by itself and doesn't move the stream that is being
    // read.
    if (files == FollowingFiles::WithChecksum && !HasRightChecksum(path))
        ThrowDamagedSimulation();
    whole.machine = ReadMachineFiles(reader, whole.folder->GetPath());
    rovan::KeepFilesInFolder(whole.folder->GetPath());
    return whole;
}
