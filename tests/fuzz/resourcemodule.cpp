/*
 * Loads arbitrary bytes as a module with resources and makes many lookups in it, whose results are
 * dropped. What counts is that each one returns or throws one of the two expected kinds of
 * exception.
 */
#include <misc/core/vxException.h>
#include <misc/messages/messagemap.h>

#include <platform/ResourceModule.h>

#include <system_error>

namespace
{

/// Looks up all that a small module can hold: resources and strings of low numbers, and the messages of its map.
void LookUpEverything(const platform::ResourceModule& module)
{
    constexpr std::uint16_t German = 0x0407;
    constexpr std::uint16_t HighestNumber = 24;

    for (std::uint16_t type = 1; type <= HighestNumber; ++type)
        for (std::uint16_t name = 1; name <= HighestNumber; ++name)
            (void)module.Find(type, name);
    // String resources are kept in blocks of 16, numbered from 1. The numbers 0 to 383 therefore
    // cover the blocks 1 to 24: string 383 is in block 383 / 16 + 1 = 24.
    for (std::uint32_t string = 0; string < 16 * HighestNumber; ++string)
        (void)module.FindString(string, German);

    const auto map = module.Find(u"VXMSGMAP", std::uint16_t{12});
    if (!map)
        return;
    // An entry may name a string far above the range tried before, so each is looked up by its own
    // number.
    for (const misc::MessageMapEntry& entry : misc::ReadMessageMap(*map))
        (void)module.FindString(entry.string, German);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    try
    {
        LookUpEverything(platform::ResourceModule(std::string(reinterpret_cast<const char*>(data), size)));
    }
    catch (const std::system_error&)
    {
    }
    catch (const misc::vxException&)
    {
    }
    return 0;
}
