/*
 * Packs the definition of a machine and the files beside it behind a simulation, and unpacks them
 * into a folder. A mark opens the section and tells whether a checksum ends the file; then come
 * the number of files and, for each, its name, size and bytes. FindMachineFiles consumes the mark,
 * so ReadMachineFiles has to follow it on the same reader.
 */
#include <rovan/simulationfile/machinefiles.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/vxFileName.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>
#include <misc/messages/codes.h>

#include <platform/file.h>

namespace
{

using cadcam::RecordReader;
using cadcam::RecordWriter;

constexpr std::uint32_t UncheckedMark = 0x4843414D; // "MACH", in files without a checksum
constexpr std::uint32_t MachineMark = 0x3243414D;   // "MAC2"

/// Bytes on their way from one stream to the other.
void Carry(misc::vxBinInputStream& source, misc::vxBinOutputStream& target, std::uint64_t size)
{
    std::vector<char> block(1 << 20);
    while (size > 0)
    {
        const std::size_t wanted = std::min<std::uint64_t>(size, block.size());
        // Read changes the count to what it really got. Less than wanted means that the source
        // ended early, which must not pass as a complete file.
        std::size_t count = wanted;
        source.Read(block.data(), count);
        if (count != wanted)
            throw vxmiscException(misc::codes::UnexpectedEndOfLog);
        target.Write(block.data(), count);
        size -= count;
    }
}

/// The definition first.
std::vector<misc::vxstring> ListFiles(const misc::vxFileName& definition)
{
    // Its place at the front is what tells the reader which file is the definition. The loop
    // leaves it out, so it isn't packed twice, and skips folders.
    std::vector<misc::vxstring> names{definition.GetFileName()};
    for (const platform::FolderEntry& entry : platform::ListFolder(definition.GetFolder()))
        if (!entry.isFolder && entry.name != names.front().View())
            names.emplace_back(entry.name);
    return names;
}

/// A name that leads out of the folder could overwrite any file of the user.
void CheckName(const misc::vxstring& name)
{
    // "part.stl" passes, while "..\part.stl", "sub/part.stl" and "C:part.stl" are refused for
    // their separators or colon.
    if (name.empty() || name == u"." || name == u".." ||
        name.View().find_first_of(u"\\/:") != std::u16string_view::npos)
        ThrowDamagedSimulation();
}

} // namespace

void ThrowDamagedSimulation()
{
    throw exceptions::vxRovanException(codes::DamagedSimulationFile, misc::vxstring());
}

void WriteMachineFiles(RecordWriter& writer, const misc::vxstring& definition)
{
    const misc::vxFileName path(definition, false);
    const std::vector<misc::vxstring> names = ListFiles(path);
    writer(MachineMark, std::uint64_t{names.size()});
    for (const misc::vxstring& name : names)
    {
        misc::vxStdInputStream file(path.GetFolder() + name);
        // The size goes ahead of the bytes, as nothing else marks where a file ends. Exactly this
        // many bytes are copied, even if the file grows meanwhile.
        const std::uint64_t size = file.GetLength();
        writer(name, size);
        Carry(file, writer.GetStream(), size);
    }
}

FollowingFiles FindMachineFiles(RecordReader& reader)
{
    try
    {
        const auto mark = reader.Take<std::uint32_t>();
        if (mark != MachineMark && mark != UncheckedMark)
            ThrowDamagedSimulation();
        return mark == MachineMark ? FollowingFiles::WithChecksum : FollowingFiles::WithoutChecksum;
    }
    catch (const vxmiscException& error)
    {
        // A stream that ends where the mark would be belongs to a simulation without a machine,
        // which is no error. Other failures are passed on.
        if (error.GetErrorCode() != misc::codes::UnexpectedEndOfInput)
            throw;
        return FollowingFiles::None;
    }
}

misc::vxstring ReadMachineFiles(RecordReader& reader, const misc::vxstring& folder)
{
    misc::vxstring definition;
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
    {
        const auto name = reader.Take<misc::vxstring>();
        // Has to come before the name becomes part of a path that is opened for writing.
        CheckName(name);
        misc::vxStdOutputStream file(folder + name);
        Carry(reader.GetBasicReader().GetStream(), file, reader.Take<std::size_t>());
        file.Close();
        // True for the first file only, since CheckName refuses empty names.
        if (definition.empty())
            definition = folder + name;
    }
    // Reached with a count of 0: a marked section without files has no definition to return.
    if (definition.empty())
        ThrowDamagedSimulation();
    return definition;
}
