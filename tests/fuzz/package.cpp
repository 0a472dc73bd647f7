/*
 * Puts arbitrary bytes through two parsers. Extractor parameters that can be parsed must come back
 * equal after formatting and parsing, and each entry of a package that opens must extract to
 * exactly the size in its record.
 */
#include <misc/pack/ExtractorParameters.h>
#include <misc/pack/PackageReader.h>

#include <cstdlib>
#include <sstream>
#include <stdexcept>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string bytes(reinterpret_cast<const char*>(data), size);
    const auto parameters = pack::ParseExtractorParameters(bytes);
    if (parameters && pack::ParseExtractorParameters(pack::FormatExtractorParameters(*parameters)) != parameters)
        std::abort();

    std::istringstream stream(bytes);
    try
    {
        pack::PackageReader package(stream);
        for (const pack::PackageEntry& entry : package.GetEntries())
        {
            // The parts are counted and dropped, so an entry is not gathered in memory here,
            // however large its record says it is.
            std::size_t size = 0;
            package.Extract(entry, [&size](std::string_view part) { size += part.size(); });
            if (size != entry.record.size)
                std::abort();
        }
    }
    catch (const std::runtime_error&)
    {
        // damaged, and so reported
    }
    return 0;
}
