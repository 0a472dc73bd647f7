/*
 * Turns the bytes of picture files into pixels and back. DecodeImage chooses a decoder by the
 * first bytes and leaves what is neither PNG nor JPEG to stb_image. Each decoder reads the size
 * from the header and passes it through IsPossible before memory for the pixels is taken.
 * EncodeImage chooses by MIME type; an encoder that fails gives an empty string, which becomes
 * nothing there. LoadImage and SaveImage put files around these two.
 */
#include <platform/imagefiles.h>

#include <platform/FileReplacement.h>
#include <platform/bitmap.h>
#include <platform/file.h>

#include <limits>
#include <memory>
#include <png.h>
#include <system_error>
#include <turbojpeg.h>

// PNG and JPEG have libraries that stand up to any file; this one reads the simple formats beside them.
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_BMP
#define STBI_ONLY_GIF
#define STBI_ONLY_TGA
// It must be defined before the include, where stb_image reads it. IsPossible and DecodePng use
// the same limit.
#define STBI_MAX_DIMENSIONS 32767
#define STBI_NO_STDIO
#define STBI_NO_LINEAR
#include <stb_image.h>

namespace platform
{
namespace
{

/// A small file may claim to hold a picture that fills the memory.
bool IsPossible(const PixelSize& size)
{
    // About 268 million pixels, or 1 GiB with four channels. The limit on each side alone wouldn't
    // do: 32767 by 32767 is four times as many.
    constexpr std::int64_t MostPixels = std::int64_t{1} << 28;
    return !size.IsEmpty() && size.width <= STBI_MAX_DIMENSIONS && size.height <= STBI_MAX_DIMENSIONS &&
           std::int64_t{size.width} * size.height <= MostPixels;
}

// The decoders of PNG and JPEG write straight into these pixels, so the full size must be there
// first.
Image MakeImage(const PixelSize& size, int channels)
{
    Image image{size, channels, {}};
    image.pixels.resize(image.GetRowLength() * static_cast<std::size_t>(size.height));
    return image;
}

bool IsPng(std::string_view bytes)
{
    // The first four bytes of the signature are enough to choose the decoder; libpng checks the
    // rest.
    return bytes.starts_with("\x89PNG");
}

std::optional<Image> DecodePng(std::string_view bytes)
{
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    // Frees what libpng holds on every way out, also when a picture is refused halfway.
    const std::unique_ptr<png_image, decltype(&png_image_free)> end(&png, &png_image_free);
    if (png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()) == 0)
        return std::nullopt;
    const bool hasAlpha = (png.format & PNG_FORMAT_FLAG_ALPHA) != 0;
    // Set between the two steps of reading, this tells libpng what to convert to: palettes, grey
    // and 16-bit samples all arrive as 8-bit RGB, with alpha if the file has it.
    png.format = hasAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    // The sizes are unsigned, so they are compared before the casts: a large one could turn
    // negative as an int.
    if (png.width > STBI_MAX_DIMENSIONS || png.height > STBI_MAX_DIMENSIONS)
        return std::nullopt;
    const PixelSize size{static_cast<int>(png.width), static_cast<int>(png.height)};
    if (!IsPossible(size))
        return std::nullopt;
    Image image = MakeImage(size, hasAlpha ? 4 : 3);
    // The row stride 0 stands for rows without gaps, as wide as the format needs. No background is
    // given, since alpha is kept, not blended away.
    if (png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr) == 0)
        return std::nullopt;
    return image;
}

std::string EncodePng(const Image& image)
{
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(image.size.width);
    png.height = static_cast<png_uint_32>(image.size.height);
    png.format = image.channels == 4 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    png.flags = PNG_IMAGE_FLAG_FAST; // a tenth more bytes in a third of the time
    // The macro gives an upper bound, so one pass is enough. The call then sets size to what it
    // really wrote, and the string is cut to that.
    std::string bytes(PNG_IMAGE_PNG_SIZE_MAX(png), '\0');
    png_alloc_size_t size = bytes.size();
    if (png_image_write_to_memory(&png, bytes.data(), &size, 0, image.pixels.data(), 0, nullptr) == 0)
        size = 0;
    bytes.resize(size);
    return bytes;
}

using JpegHandle = std::unique_ptr<void, decltype(&tjDestroy)>;

bool IsJpeg(std::string_view bytes)
{
    return bytes.starts_with("\xFF\xD8");
}

/// A file of a printer's, with four inks that are stored as what they leave of the light.
Image MixInks(const Image& inks)
{
    Image image = MakeImage(inks.size, 3);
    auto target = image.pixels.begin();
    // 255 means no ink, so a colour is dimmed by the share of light that black leaves. With 200
    // for the colour and 128 for black, 200 * 128 / 255 gives 100.
    for (std::size_t pixel = 0; pixel < inks.pixels.size(); pixel += 4)
        for (std::size_t ink = 0; ink < 3; ++ink)
            *target++ = static_cast<std::uint8_t>(inks.pixels[pixel + ink] * inks.pixels[pixel + 3] / 255);
    return image;
}

std::optional<Image> DecodeJpeg(std::string_view bytes)
{
    const JpegHandle handle(tjInitDecompress(), &tjDestroy);
    const auto* const first = reinterpret_cast<const unsigned char*>(bytes.data());
    PixelSize size;
    int sampling = 0;
    int colors = 0;
    if (tjDecompressHeader3(handle.get(), first, bytes.size(), &size.width, &size.height, &sampling, &colors) != 0 ||
        !IsPossible(size))
        return std::nullopt;
    // TurboJPEG doesn't turn inks into RGB. Such a file is read with four channels, and MixInks
    // makes three of them.
    const bool hasInks = colors == TJCS_CMYK || colors == TJCS_YCCK;
    Image image = MakeImage(size, hasInks ? 4 : 3);
    const int result = tjDecompress2(handle.get(),
                                     first,
                                     bytes.size(),
                                     image.pixels.data(),
                                     size.width,
                                     0,
                                     size.height,
                                     hasInks ? TJPF_CMYK : TJPF_RGB,
                                     0);
    // After a mere warning the pixels have been decoded as far as possible and are kept; other
    // errors give nothing.
    if (result != 0 && tjGetErrorCode(handle.get()) != TJERR_WARNING) // cameras write many that aren't quite right
        return std::nullopt;
    return hasInks ? MixInks(image) : image;
}

std::string EncodeJpeg(const Image& image)
{
    constexpr int Quality = 90; // thin lines stay clean
    const JpegHandle handle(tjInitCompress(), &tjDestroy);
    unsigned char* first = nullptr;
    unsigned long size = 0;
    // As first is null, the library allocates the buffer itself. RGBX skips the fourth byte, since
    // JPEG has no alpha, and 444 keeps the colours at full resolution.
    const int result = tjCompress2(handle.get(),
                                   image.pixels.data(),
                                   image.size.width,
                                   0,
                                   image.size.height,
                                   image.channels == 4 ? TJPF_RGBX : TJPF_RGB,
                                   &first,
                                   &size,
                                   TJSAMP_444,
                                   Quality,
                                   0);
    // Takes the buffer over before the result is looked at, so it is freed after a failure too.
    // The returned string is a copy.
    const std::unique_ptr<unsigned char, decltype(&tjFree)> bytes(first, &tjFree);
    return result != 0 ? std::string() : std::string(reinterpret_cast<const char*>(first), size);
}

std::optional<Image> DecodeOther(std::string_view bytes)
{
    const auto* const first = reinterpret_cast<const stbi_uc*>(bytes.data());
    // The cast keeps the value, because DecodeImage passes on no more bytes than an int can count.
    const int count = static_cast<int>(bytes.size());
    PixelSize size;
    int channels = 0;
    if (stbi_info_from_memory(first, count, &size.width, &size.height, &channels) == 0 || !IsPossible(size))
        return std::nullopt;
    constexpr std::int64_t MostPixelsOfByte = 4096; // of the densest; where a file ends early, zeros would follow
    // A file of 100 bytes may claim 409600 pixels, such as 640 by 640, but not one row more.
    if (std::int64_t{size.width} * size.height > MostPixelsOfByte * count)
        return std::nullopt;
    // Grey (1) becomes 3 channels and grey with alpha (2) becomes 4; 3 and 4 stay.
    channels = channels == 2 || channels == 4 ? 4 : 3;
    int storedChannels = 0;
    // The pixels come with the channels asked for; storedChannels merely receives what the file
    // has.
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(first, count, &size.width, &size.height, &storedChannels, channels), &stbi_image_free);
    if (!pixels)
        return std::nullopt;
    Image image{size, channels, {}};
    image.pixels.assign(pixels.get(), pixels.get() + image.GetRowLength() * static_cast<std::size_t>(size.height));
    return image;
}

} // namespace

std::optional<Image> DecodeImage(std::string_view bytes)
{
    if (IsPng(bytes))
        return DecodePng(bytes);
    if (IsJpeg(bytes))
        return DecodeJpeg(bytes);
    // TGA has no mark at its beginning, so stb_image gets whatever the two tests above haven't
    // claimed.
    return bytes.size() <= std::numeric_limits<int>::max() ? DecodeOther(bytes) : std::nullopt;
}

std::optional<Image> LoadImage(std::u16string_view path)
{
    try
    {
        File file(path, File::Access::Read);
        return DecodeImage(ReadRest(file, file.GetSize()));
    }
    catch (const std::system_error&)
    {
        return std::nullopt;
    }
}

std::optional<std::string> EncodeImage(const Image& image, std::u16string_view mimeType)
{
    std::string bytes;
    // Comes before the encoders, so none of them has to cope with a picture without pixels.
    if (image.IsEmpty())
        return std::nullopt;
    if (mimeType == u"image/png")
        bytes = EncodePng(image);
    else if (mimeType == u"image/jpeg")
        bytes = EncodeJpeg(image);
    else if (mimeType == u"image/bmp")
        bytes = EncodeBitmap(image, image.channels);
    return bytes.empty() ? std::nullopt : std::optional(std::move(bytes));
}

bool SaveImage(const Image& image, std::u16string_view path, std::u16string_view mimeType)
{
    // The encoding comes first, so a picture that can't be encoded doesn't touch the file.
    const auto bytes = EncodeImage(image, mimeType);
    if (!bytes)
        return false;
    FileReplacement file(path);
    file.Write(bytes->data(), bytes->size());
    file.Commit(FileReplacement::Durability::Process);
    return true;
}

} // namespace platform
