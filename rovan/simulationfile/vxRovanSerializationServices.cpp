/*
 * Saves a simulation to a named file and loads it again, by joining a file stream with the
 * serializer or the deserializer.
 */
#include <rovan/simulationfile/vxRovanSerializationServices.h>

#include <rovan/simulationfile/vxRovanDeserializer.h>
#include <rovan/simulationfile/vxRovanSerializer.h>

#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>

void vxRovanSerializationServices::SaveSimulationObject(const vxRovanSimulation& simulation,
                                                        const misc::vxstring& fileName)
{
    misc::vxReplacingOutputStream stream(fileName);
    vxRovanSerializer(stream) << simulation;
    // Comes last on purpose: if the serializer raises, this line isn't reached, and the unfinished
    // file doesn't replace the old one.
    stream.Commit();
}

misc::vxAutoPointer<vxRovanSimulation>
vxRovanSerializationServices::RetrieveSimulationObject(const misc::vxstring& fileName)
{
    // Binary mode matters on Windows, where text mode would translate line ends and so change
    // bytes of the records.
    misc::vxStdInputStream stream(fileName, std::ios_base::in | std::ios_base::binary);
    auto simulation = misc::MakeAutoPointer<vxRovanSimulation>();
    vxRovanDeserializer(stream) >> *simulation;
    return simulation;
}
