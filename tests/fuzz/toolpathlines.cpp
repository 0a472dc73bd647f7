/*
 * Parses arbitrary bytes as tool path lines and aborts if an accepted point has a coordinate that
 * is not finite. The bytes go through a temporary file, as the parser takes a path.
 */
#include <rovan/toolpath/data/vxEASCIIParser.h>

#include <misc/core/vxException.h>

#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <memory>

#include <stdio.h>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::unique_ptr<FILE, int (*)(FILE*)> file(tmpfile(), fclose);
    // The flush is needed because the parser opens the file anew and sees only what has left the
    // buffer.
    if (!file || fwrite(data, 1, size, file.get()) != size || fflush(file.get()) != 0)
        std::abort();
    try
    {
        const auto pieces =
            rovan::vxEASCIIParser::ReadFile(misc::vxstring("/proc/self/fd/" + std::to_string(fileno(file.get()))));
        // Usual number parsing also takes words such as nan and inf, so each coordinate is tested.
        for (const rovan::coloredPolyLine& piece : *pieces)
            for (const auto& point : piece.polyLine.GetPoints())
                if (!std::isfinite(point.x) || !std::isfinite(point.y) || !std::isfinite(point.z))
                    std::abort();
    }
    catch (const misc::vxException&)
    {
        return 0; // no numbers, no colour, or a mark of UTF-8
    }
    return 0;
}
