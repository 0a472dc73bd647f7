/*
 * Reads typed values from the fuzzer's bytes and writes each out again, for three binary formats
 * of the input. CopyValues goes on until the reader throws, and CopyBytes then returns what has
 * been written so far. Only for the default format is this compared with the input, which must
 * begin with it.
 */
#include <misc/core/vxException.h>
#include <misc/files/vxBIBasicTypes.h>
#include <misc/files/vxBOBasicTypes.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <cstdlib>
#include <sstream>

namespace
{

template <class T>
void Copy(misc::vxBIBasicTypes& reader, misc::vxBOBasicTypes& writer)
{
    T value{};
    reader >> value;
    writer << value;
}

/// Copies values until the bytes end. Each is announced by a byte that tells its type.
[[noreturn]] void CopyValues(misc::vxBIBasicTypes& reader, misc::vxBOBasicTypes& writer)
{
    while (true)
    {
        unsigned char type = 0;
        reader >> type;
        writer << type;
        // Type bytes above 5 wrap around, so 7 means an int just as 1 does. The byte is written as
        // it was read, since the output has to match the input.
        switch (type % 6)
        {
        case 0:
            Copy<char16_t>(reader, writer);
            break;
        case 1:
            Copy<int>(reader, writer);
            break;
        case 2:
            Copy<unsigned int>(reader, writer);
            break;
        case 3:
            Copy<double>(reader, writer);
            break;
        case 4:
            writer << reader.ReadSize();
            break;
        default:
            Copy<misc::vxstring>(reader, writer);
        }
    }
}

std::string CopyBytes(const std::string& bytes, misc::BinaryFormat format)
{
    std::istringstream source(bytes);
    std::ostringstream target;
    misc::vxStdInputStream input(&source);
    misc::vxStdOutputStream output(&target);
    misc::vxBIBasicTypes reader(input, format);
    misc::vxBOBasicTypes writer(output);
    try
    {
        CopyValues(reader, writer);
    }
    catch (const misc::vxException&)
    {
        return target.str();
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string bytes(reinterpret_cast<const char*>(data), size);
    CopyBytes(bytes, {.narrow = true, .wideStrings = false, .longSizes = false});
    CopyBytes(bytes, {.narrow = false, .wideStrings = false, .longSizes = false});
    // A prefix is enough, because a last value that is cut short ends the copying before it is
    // written.
    if (!bytes.starts_with(CopyBytes(bytes, {})))
        std::abort(); // what was read is not what was written
    return 0;
}
