/*
 * Reads one temporary file by characters and by lines and aborts if the two texts differ. Since
 * GetLine drops the line ends, ReadLines puts them back before the comparison. A file that the
 * stream refuses with misc::vxException passes.
 */
#include <misc/core/vxException.h>
#include <misc/files/vxIFStream.h>

#include <cstdint>
#include <cstdlib>
#include <memory>

#include <stdio.h>

namespace
{

std::u16string ReadCharacters(const misc::vxstring& path)
{
    std::u16string text;
    misc::vxIFStream stream(path, std::ios_base::in);
    // Tests whether there is a character, not its value, so a zero character does not end the
    // loop.
    while (const auto character = stream.get())
        text += *character;
    return text;
}

std::u16string ReadLines(const misc::vxstring& path)
{
    std::u16string text;
    misc::vxIFStream stream(path, std::ios_base::in);
    misc::vxstring line;
    while (stream.GetLine(line))
    {
        text += line.View();
        // A line that ran into the end of the file had no line end to put back: a, line end, b
        // gives one line end, not two.
        if (!stream.eof())
            text += u'\n';
    }
    return text;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::unique_ptr<FILE, int (*)(FILE*)> file(tmpfile(), fclose);
    if (!file || fwrite(data, 1, size, file.get()) != size || fflush(file.get()) != 0)
        std::abort();
    const misc::vxstring path("/proc/self/fd/" + std::to_string(fileno(file.get())));
    try
    {
        if (ReadCharacters(path) != ReadLines(path))
            std::abort();
    }
    catch (const misc::vxException&)
    {
        return 0; // a mark of UTF-8
    }
    return 0;
}
