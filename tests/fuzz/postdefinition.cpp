/*
 * Reads arbitrary bytes as a binary post definition and aborts if an accepted one has more axis
 * names than three plus one for each rotary axis: with two rotary axes, five names pass and six do
 * not.
 */
#include <post/records/binarypostdefinition.h>

#include <misc/files/vxStdInputStream.h>

#include <cstdlib>
#include <sstream>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    std::istringstream bytes(std::string(reinterpret_cast<const char*>(data), size));
    misc::vxStdInputStream stream(&bytes);
    try
    {
        const auto definition = post::ReadBinaryPostDefinition(stream);
        if (definition.axisNames.size() > 3 + definition.machine->GetRotaryAxes().size())
            std::abort();
    }
    catch (const misc::vxException&)
    {
    }
    return 0;
}
