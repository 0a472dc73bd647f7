/*
 * Reads the fuzzer's bytes as commands in three ways. With the old version two formats are merely
 * read, while with the current one the commands are also written, read again and compared in
 * order, and a difference aborts.
 */
#include <rovan/clif/vxCLIFCommandComparator.h>
#include <rovan/clif/vxCLIFCommandsBinaryDeserializer.h>
#include <rovan/clif/vxCLIFCommandsBinarySerializer.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <algorithm>
#include <cstdlib>
#include <sstream>

namespace
{

constexpr std::uint32_t CurrentVersion = 2003;
constexpr std::uint32_t OldVersion = 774;

/// All commands up to the first error.
vxCLIFCommands Read(const std::string& bytes, std::uint32_t fileVersion, misc::BinaryFormat format)
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    vxCLIFCommandsBinaryDeserializer reader(stream, fileVersion, format);
    vxCLIFCommands commands;
    try
    {
        while (true)
            commands.push_back(reader.Read());
    }
    catch (const misc::vxException&)
    {
        // The loop has no other end, so even good input leaves through an exception. The commands
        // read before it are kept.
        return commands;
    }
}

std::string Write(const vxCLIFCommands& commands)
{
    std::ostringstream target;
    misc::vxStdOutputStream stream(&target);
    vxCLIFCommandsBinarySerializer writer(stream);
    for (const auto& command : commands)
        writer.Write(*command);
    // Comes before target is read, so that bytes the stream may still hold get into the result.
    stream.Flush();
    return target.str();
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string bytes(reinterpret_cast<const char*>(data), size);
    Read(bytes, OldVersion, {.narrow = true, .wideStrings = false, .longSizes = false});
    Read(bytes, OldVersion, {.narrow = false, .wideStrings = false, .longSizes = false});

    const vxCLIFCommands commands = Read(bytes, CurrentVersion, {});
    const auto isEqual = [](const auto& left, const auto& right)
    { return vxCLIFCommandComparator::Compare(left, right); };
    // Lists of different length are unequal too, so a command that can't be read back is noticed.
    if (!std::ranges::equal(commands, Read(Write(commands), CurrentVersion, {}), isEqual))
        std::abort(); // what was read is not what was written
    return 0;
}
