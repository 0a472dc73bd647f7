/*
 * Feeds arbitrary bytes to the reader of compressed files. One unnamed temporary file serves each
 * input in turn and is opened again by its path under /proc/self/fd. The content is read block by
 * block up to a limit, and the run aborts when a count does not fit what the reader returned.
 */
#include <misc/core/vxException.h>
#include <misc/pack/vxCompressedFile.h>

#include <array>
#include <cstdio>
#include <cstdlib>

#include <unistd.h>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    static const int file = fileno(std::tmpfile());
    static const std::string path = "/proc/self/fd/" + std::to_string(file);
    // Truncated first, since a shorter input would otherwise keep the tail of the one before it.
    if (ftruncate(file, 0) != 0 || pwrite(file, data, size, 0) != static_cast<ssize_t>(size))
        std::abort();
    try
    {
        pack::vxCompressedFile source(path, pack::vxCompressedFile::Mode::Read);
        std::array<char, 10'000> block;
        constexpr std::uint64_t Enough = 1'000'000; // a few bytes may hold gigabytes
        std::uint64_t total = 0;
        for (bool isMore = true; isMore && total < Enough;)
        {
            std::uint64_t count = block.size();
            isMore = source.Read(block.data(), count);
            total += count;
            // A block with more to come must be full, and after the last one the total must be the
            // announced length. For 25,000 bytes that is 10,000 twice with true, then 5,000 with
            // false.
            if (isMore ? count != block.size() : total != source.GetLength())
                std::abort();
        }
    }
    catch (const misc::vxException&)
    {
        // damaged, and so reported
    }
    return 0;
}
