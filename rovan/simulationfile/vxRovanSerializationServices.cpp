#include <rovan/simulationfile/vxRovanSerializationServices.h>

#include <rovan/simulationfile/vxRovanDeserializer.h>
#include <rovan/simulationfile/vxRovanSerializer.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>

void vxRovanSerializationServices::SaveSimulationObject(const vxRovanSimulation& simulation,
                                                        const misc::vxstring& fileName)
try
{
    misc::vxReplacingOutputStream stream(fileName);
    vxRovanSerializer(stream) << simulation;
    stream.Commit();
}
catch (vxmiscException& error)
{
    if (error.GetErrorCode() == misc::codes::CantWrite)
        error.AddToHistory({{0, misc::GetShownPath(fileName)}});
    throw;
}

misc::vxAutoPointer<vxRovanSimulation>
vxRovanSerializationServices::RetrieveSimulationObject(const misc::vxstring& fileName)
{
    misc::vxStdInputStream stream(fileName, std::ios_base::in | std::ios_base::binary);
    auto simulation = misc::MakeAutoPointer<vxRovanSimulation>();
    vxRovanDeserializer(stream) >> *simulation;
    return simulation;
}
