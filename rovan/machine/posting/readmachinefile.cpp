/*
 * Turns a machine's XML file into a posting record, and decides whether the post definitions in it
 * or the settings of a binary file beside it count. The XML is loaded in both cases, since the
 * axes that the binary file names are looked up in that machine. When the binary file wins, its
 * settings become the machine's sole post definition, and the usual Read builds the record from
 * it. A binary file in manual mode then replaces the machine in that record with its own.
 */
#include <rovan/machine/posting/vxMachDefReader.h>

#include <rovan/machine/query/names.h>
#include <rovan/machine/v2xml/MachineDocumentReader.h>
#include <rovan/machine/v2xml/postsettingselement.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <post/records/binarypostdefinition.h>
#include <post/vxQuadrelException.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/xml/xmlfile.h>

#include <algorithm>

namespace vxMachDefReader
{
namespace
{

using DetectionMode = vxGenericPostDef::DetectionMode;

post::BinaryPostDefinition ReadBinaryFile(const misc::vxstring& path)
{
    misc::vxStdInputStream stream(path);
    return post::ReadBinaryPostDefinition(stream);
}

/// The file names the axes that count, and in manual mode it also tells all else about them.
vxPostDefinitionRecord ReadWith(const post::BinaryPostDefinition& binary, rovan::vxRovanMachDef& machine,
                                Request request)
{
    vxGenericPostDef wanted(machine.GetUnits());
    wanted.detectionMode =
        binary.axisNames.empty() ? DetectionMode::AutodetectFull : DetectionMode::AutodetectSemiautomatic;
    // The cast holds as long as MachineType numbers its values one above those of MachineMode.
    wanted.machineType = static_cast<vxGenericPostDef::MachineType>(binary.machine->GetMachineMode() + 1);
    wanted.axisOrderNames = binary.axisNames;
    wanted.machineDynamics = binary.dynamics;
    wanted.toolName = rovan::vxRovanMachDefHelper::FindTool(machine.GetNameMap());
    wanted.workpieceName = rovan::vxRovanMachDefHelper::FindWorkpiece(machine.GetNameMap());
    machine.SetPostDefinitions({wanted});
    // The definition made here doesn't take over the requested name, so keeping the name would end
    // in UnknownPostSettings. Tool and workpiece of the request still apply.
    request.identifier = {};
    vxPostDefinitionRecord record = Read(machine, request);
    if (binary.detectionMode == DetectionMode::ManualMode)
    {
        record.detectionMode = DetectionMode::ManualMode;
        record.machine = binary.machine;
    }
    return record;
}

/// Whether a post definition says which axes count, or there is none of that name.
bool ListsAxes(const rovan::vxRovanMachDef& machine, const misc::vxstring& identifier)
{
    const auto& all = machine.GetPostDefinitions();
    const auto found = identifier.empty() ? all.begin() : std::ranges::find(all, identifier, &vxGenericPostDef::name);
    // An unknown name counts as listed, so that its error reaches the caller. A machine without
    // post definitions gives false for an empty name and lets the binary file step in.
    return found == all.end() ? !identifier.empty() : !found->axes.empty();
}

} // namespace

vxPostDefinitionRecord ReadFile(const misc::vxstring& machineFile, const Request& request)
{
    constexpr std::uint32_t NoMachineFile = 5300;
    misc::vxFileName binaryFile(machineFile, false);
    if (binaryFile.GetExtension() != u"xml" && binaryFile.GetExtension() != u"XML")
        throw vxQuadrelException(NoMachineFile);
    binaryFile.SetExtension(u"kvr");

    const auto document = misc::ReadXmlFile(machineFile);
    vxIMachineStream files(machineFile);
    const auto machine = rovan::vxV2XMLReader(files).Read(
        *document, {.loadMeshes = false, .skipCollisionChecks = true, .createMissingStocks = false});
    if (!misc::FileExists(binaryFile.GetFullPath()))
        return Read(*machine, request);
    // A document without a version is taken as version 0.
    const bool isOld = rovan::ReadVersion(*document).value_or(0) < rovan::FirstPostSettingsVersion;
    if (!isOld)
        try
        {
            return Read(*machine, request);
        }
        catch (const misc::vxException&)
        {
            if (ListsAxes(*machine, request.identifier))
                throw;
        }
    return ReadWith(ReadBinaryFile(binaryFile.GetFullPath()), *machine, request);
}

} // namespace vxMachDefReader
