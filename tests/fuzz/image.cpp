/*
 * Decodes arbitrary bytes as an image and aborts if the result is empty, has other than 3 or 4
 * channels, or holds a number of bytes other than row length times height.
 */
#include <platform/imagefiles.h>

#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const auto image = platform::DecodeImage({reinterpret_cast<const char*>(data), size});
    if (!image)
        return 0;
    const std::size_t wanted = image->GetRowLength() * static_cast<std::size_t>(image->size.height);
    if (image->size.IsEmpty() || (image->channels != 3 && image->channels != 4) || image->pixels.size() != wanted)
        std::abort();
    return 0;
}
