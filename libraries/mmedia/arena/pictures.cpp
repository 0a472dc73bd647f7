/*
 * Draws a view into an off-screen target and hands the pixels to a file or the clipboard. Each way
 * in makes the arena's context current before it asks OpenGL for limits or draws, and holds it
 * until the pixels are read. TryToRender reports lack of room as an empty result, which
 * RenderPicture turns into an exception and SavePbufferBitmap answers with a smaller size. Files
 * are written only once a picture is complete.
 */
#include <mmedia/arena/pictures.h>

#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <misc/core/statederrors.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/clipboard.h>
#include <platform/imagefiles.h>
#include <platform/process.h>

#include <algorithm>
#include <array>
#include <limits>
#include <optional>
#include <system_error>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

namespace mmedia
{
namespace
{

using platform::Image;
using platform::PixelSize;

// The caller has to keep the result in a variable for as long as it uses OpenGL.
platform::GlContextScope UseContext(const vxOpenGLInteractiveArena& arena)
{
    if (!arena.GetCanvas())
        throw misc::vxException(0, u"There is no picture of a view that has nothing to draw with yet.");
    return misc::WithStatedErrors([&] { return platform::GlContextScope(arena.GetCanvas()->GetContext()); });
}

PixelSize GetLargestSize()
{
    // Needs a current context. OpenGL answers with two numbers, the largest width and the largest
    // height.
    std::array<GLint, 2> largest{};
    glGetIntegerv(GL_MAX_VIEWPORT_DIMS, largest.data());
    return {largest[0], largest[1]};
}

/// Nothing when there is no room for it.
std::optional<Image> TryToRender(vxOpenGLInteractiveArena& arena, const PixelSize& size)
{
    platform::GlTarget target;
    // Only the allocation is guarded. An error while drawing or reading passes on to the caller
    // and isn't mistaken for a lack of room.
    try
    {
        target.Resize(size, std::numeric_limits<int>::max());
    }
    catch (const std::system_error&)
    {
        return std::nullopt;
    }
    arena.DrawOffScreen(target);
    return target.ReadPixels();
}

void Save(const Image& image, const misc::vxstring& path, const misc::vxstring& mimeType)
{
    try
    {
        // False stands for an unknown type, whereas trouble with the file arrives as
        // std::system_error and is reported below with its reason.
        if (!platform::SaveImage(image, path, mimeType))
            throw misc::vxException(0, u"Pictures can't be written as \"" + mimeType + u"\".");
    }
    catch (const std::system_error& error)
    {
        const misc::vxException reason(0, error.code().message());
        throw misc::vxException(0, u"The picture couldn't be written: " + path, &reason);
    }
}

} // namespace

Image RenderPicture(vxOpenGLInteractiveArena& arena, const PixelSize& size)
{
    const platform::GlContextScope context = UseContext(arena);
    const PixelSize largest = GetLargestSize();
    // Each side is cut by itself, so the proportions can change: with a limit of 16384 a side,
    // 20000 x 1000 becomes 16384 x 1000.
    const PixelSize possible{std::min(size.width, largest.width), std::min(size.height, largest.height)};
    if (possible.IsEmpty())
        throw misc::vxException(0, u"A picture needs a width and a height.");
    auto image = TryToRender(arena, possible);
    if (!image)
        throw misc::vxException(0, u"Setup FBO failed. Fatal error.");
    return std::move(*image);
}

void SaveFramebufferImage(vxOpenGLInteractiveArena& arena, const misc::vxstring& path, const PixelSize& size,
                          const misc::vxstring& mimeType)
{
    // The type is checked only after drawing, so a wrong one costs a whole picture before it
    // throws.
    Save(RenderPicture(arena, size), path, mimeType);
}

void CopyViewToClipboard(vxOpenGLInteractiveArena& arena, const PixelSize& size)
{
    if (!platform::CopyToClipboard(RenderPicture(arena, size)))
        throw misc::vxException(0, u"The picture couldn't be copied: there is no screen with a clipboard.");
}

void SavePbufferBitmap(vxOpenGLInteractiveArena& arena, const misc::vxstring& path, PixelSize size)
{
    constexpr int Longest = 8192;
    constexpr int FewestPixels = 16;
    const platform::GlContextScope context = UseContext(arena);
    // One side that asks for the largest picture is enough to replace both, so the other side's
    // number is dropped.
    if (size.width == LargestPicture || size.height == LargestPicture)
        size = GetLargestSize();
    // This also keeps the product in the loop below within an int: 8192 * 8192 is 67108864.
    size = {std::min(size.width, Longest), std::min(size.height, Longest)};
    std::optional<Image> image;
    // Goes on until a picture succeeds or too few pixels are left. From 8192 x 8192 the next try
    // is 4096 x 4096 and the last 8 x 8, since 4 x 4 has just the 16 pixels that end the loop. A
    // size that small from the start isn't tried at all.
    while (!image && !size.IsEmpty() && size.width * size.height > FewestPixels)
    {
        image = TryToRender(arena, size);
        size = {size.width / 2, size.height / 2};
    }
    if (!image)
        throw misc::vxException(0, u"Setup FBO failed. Fatal error.");
    Save(*image, path, u"image/bmp");
}

void SaveScreenshot(vxOpenGLInteractiveArena& arena)
{
    SavePbufferBitmap(arena, platform::GetProgramFolder() + u"screenshot.bmp", {LargestPicture, LargestPicture});
}

} // namespace mmedia
