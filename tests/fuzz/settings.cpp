/*
 * Parses arbitrary bytes as settings and aborts unless formatting the result and parsing it again
 * gives an equal one; a std::system_error counts as a proper refusal.
 */
#include <platform/settingstext.h>

#include <cstdlib>
#include <system_error>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    try
    {
        const auto root = platform::ParseSettings({reinterpret_cast<const char*>(data), size});
        if (platform::ParseSettings(platform::FormatSettings(root)) != root)
            std::abort();
    }
    catch (const std::system_error&)
    {
        // damaged, and so reported
    }
    return 0;
}
