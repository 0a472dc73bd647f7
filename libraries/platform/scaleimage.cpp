#include <platform/scaleimage.h>

#include <new>

#define STB_IMAGE_RESIZE_STATIC
#define STB_IMAGE_RESIZE_IMPLEMENTATION
#include <stb_image_resize.h>

namespace platform
{

Image ScaleImage(const Image& image, const PixelSize& size)
{
    Image scaled{size, image.channels, {}};
    scaled.pixels.resize(scaled.GetRowLength() * static_cast<std::size_t>(size.height));
    constexpr int NoGapsBetweenRows = 0;
    const int isDone = stbir_resize_uint8(image.pixels.data(),
                                          image.size.width,
                                          image.size.height,
                                          NoGapsBetweenRows,
                                          scaled.pixels.data(),
                                          size.width,
                                          size.height,
                                          NoGapsBetweenRows,
                                          image.channels);
    if (isDone == 0)
        throw std::bad_alloc();
    return scaled;
}

} // namespace platform
