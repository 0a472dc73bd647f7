/*
 * Writes a tool assembly as a stream of records and reads it back. The two directions must keep
 * the same order: the version, the holder, the arbor, then a flag and the tool. Whatever may be
 * absent has a flag before it, which tells the reader whether to go on with it.
 */
#include <engines/jobsetup/toolfile.h>

#include <cadcam/streams/partrecords.h>
#include <cadcam/streams/toolrecords.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <sstream>

namespace vxJobSetup
{
namespace
{

using cadcam::RecordReader;
using cadcam::RecordWriter;

// An absent holding is a single false. A present one is true, its name, and a flag that tells
// whether its definition follows.
template <class Holding>
void WriteHolding(RecordWriter& writer, const misc::vxAutoPointer<Holding>& holding)
{
    writer(!holding.IsNull());
    if (!holding)
        return;
    writer(holding->name, holding->GetDefinition() != nullptr);
    if (holding->GetDefinition() != nullptr)
        Write(writer, *holding->GetDefinition());
}

template <class Holding, class Set>
misc::vxAutoPointer<Holding> ReadHolding(RecordReader& reader, Set set)
{
    if (!reader.Take<bool>())
        return nullptr;
    const auto holding = misc::MakeAutoPointer<Holding>(reader.Take<misc::vxstring>());
    // The function reads the definition from the same reader, so it may run only when the flag
    // promises one; otherwise it would eat the records that come next.
    if (reader.Take<bool>())
        set(*holding);
    return holding;
}

} // namespace

std::string WriteToolFile(const ToolAssembly& assembly)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    RecordWriter writer(stream);
    // Goes first, because the reader can't be made without it.
    writer(RecordWriter::GetVersion());
    WriteHolding(writer, assembly.holder);
    WriteHolding(writer, assembly.arbor);
    writer(!assembly.GetTool().IsNull());
    if (assembly.GetTool())
        writer(assembly.GetTool());
    return bytes.str();
}

void ReadToolFile(const std::string& bytes, ToolAssembly& assembly)
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    std::uint32_t version = 0;
    // Read directly from the stream, as the RecordReader needs the version before it can take
    // anything.
    misc::vxBIBasicTypes(stream) >> version;
    RecordReader reader(stream, version);
    // Replaces what the assembly had, with null if the file has no holder.
    assembly.holder = ReadHolding<Holder>(
        reader,
        [&](Holder& holder) { holder.SetHolderDefinition(cadcam::ReadPart<cadcam::ToolParts::Holder>(reader)); });
    assembly.arbor = ReadHolding<Arbor>(
        reader, [&](Arbor& arbor) { arbor.SetArborDefinition(cadcam::ReadPart<cadcam::ToolParts::Arbor>(reader)); });
    if (reader.Take<bool>())
        assembly.CreateToolAssemblyFromVXTool(reader.Take<ToolAssembly::Tool>());
}

} // namespace vxJobSetup
