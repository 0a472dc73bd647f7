/*
 * Parses arbitrary bytes as XML and reads the document both as a post definition and as a machine.
 * From an accepted machine it builds posting records, before and after scaling to metric and inch,
 * and aborts if the axis names do not match the axes or a definition is left in other units. Try
 * turns a refusal into an empty result, so that each step can be skipped on its own.
 */
#include <rovan/machine/posting/vxMachDefReader.h>
#include <rovan/machine/query/scaletounits.h>
#include <rovan/machine/v2xml/vxPostDefXMLReader.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <post/machines/machinekinds.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/xml/xmlfile.h>

#include <cstdlib>
#include <tinyxml.h>

namespace
{

using Machine = misc::vxAutoPointer<rovan::vxRovanMachDef>;

/// The reader wants a file, whatever the document is. An input has no business with others.
class MachineFile final : public vxIMachineStream
{
public:
    MachineFile() : vxIMachineStream(misc::MakeUniqueFileName(misc::GetTempFolder(false), {}, u"posting") + u"\\m.xml")
    {
        misc::CreateFolders(GetFolder(), false);
        // Needs the folder from the line before. The file stays empty, since the document is
        // handed to the reader separately.
        misc::ReplaceTextFile(GetFolder() + u"m.xml", u"", misc::AsciiEncoding);
    }
    ~MachineFile() override { misc::DeleteFolderTree(GetFolder()); }
    MachineFile(const MachineFile&) = delete;
    MachineFile& operator=(const MachineFile&) = delete;

    bool FileExists(misc::vxstring /*path*/) override { return false; }
};

/// Null for what is refused.
template <class Action>
auto Try(const Action& action) -> decltype(action())
{
    try
    {
        return action();
    }
    catch (const misc::vxException&)
    {
        return {};
    }
}

/// Whoever moves the axes needs a name for each.
void BuildPostingMachine(const rovan::vxRovanMachDef& machine, const misc::vxstring& identifier)
{
    // Wrapped in an optional because Try returns a value made from empty braces, and only a type
    // with an empty state can tell that from a real result.
    const auto build = [&] { return std::optional(vxMachDefReader::Read(machine, {.identifier = identifier})); };
    const auto record = Try(build);
    // Exactly three names plus one for each rotary axis: a machine with two rotary axes needs
    // five.
    if (record && record->axisNames.size() != 3 + record->machine->GetRotaryAxes().size())
        std::abort();
}

bool IsIn(rovan::vxRovanMachDef::Units units, const vxGenericPostDef& definition)
{
    // Parameters and dynamics may be missing, and then have no units that could disagree.
    return definition.GetUnits() == units && (!definition.parameters || definition.parameters->GetUnits() == units) &&
           (!definition.machineDynamics || definition.machineDynamics->GetUnits() == units);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    const auto document = Try([&] { return misc::ParseXml(text); });
    if (!document)
        return 0;
    // The result is dropped, and a refusal does not end the run: the same document may still be a
    // machine.
    Try([&] { return std::optional(vxPostDefXMLReader().ReadPostDefinition(*document, {}, true)); });

    static MachineFile file;
    const rovan::vxV2XMLReader::Options options{.loadMeshes = false, .createMissingStocks = false};
    const Machine machine = Try([&] { return rovan::vxV2XMLReader(file).Read(*document, options); });
    if (!machine)
        return 0;
    BuildPostingMachine(*machine, {});
    using enum rovan::vxRovanMachDef::Units;
    for (const auto units : {Metric, Inch})
    {
        // Changes the machine in place, so the second round starts from what the first left:
        // whatever the units were, they become metric, and then metric becomes inch.
        rovan::vxRovanMachDefHelper::ScaleToUnits(*machine, units);
        for (const vxGenericPostDef& definition : machine->GetPostDefinitions())
        {
            BuildPostingMachine(*machine, definition.name);
            if (!IsIn(units, definition))
                std::abort();
        }
    }
    return 0;
}
