#pragma once

#include <misc/core/vxstring.h>

#include <platform/Image.h>
#include <platform/PixelSize.h>

namespace mmedia
{

class vxOpenGLInteractiveArena;

/// Pictures of a view in any size, whether it has a window or not. The view is drawn anew for each, with edges as
/// smooth as they get, and is afterwards as it was; but a frozen one moves again.
///
/// A size beyond what OpenGL here can draw is cut down to that, width and height each by itself. What goes wrong raises
/// misc::vxException, and a file of the same name stays as it was.

/// @throws misc::vxException "Setup FBO failed. Fatal error." when there is no room for it
[[nodiscard]] platform::Image RenderPicture(vxOpenGLInteractiveArena& arena, const platform::PixelSize& size);

/// @param mimeType exactly "image/png", "image/jpeg" or "image/bmp", whatever the file's extension is
void SaveFramebufferImage(vxOpenGLInteractiveArena& arena, const misc::vxstring& path, const platform::PixelSize& size,
                          const misc::vxstring& mimeType);

/// Other programs get it as long as this one runs.
/// @throws misc::vxException also when there is no screen
void CopyViewToClipboard(vxOpenGLInteractiveArena& arena, const platform::PixelSize& size);

/// Either width or height may ask for the largest picture there is, of up to 8192 pixels a side.
inline constexpr int LargestPicture = -1;

/// The file is a bitmap of 24 bits. Where there is no room for the picture, it gets half as wide and half as high, and
/// so on.
void SavePbufferBitmap(vxOpenGLInteractiveArena& arena, const misc::vxstring& path, platform::PixelSize size);

/// The largest picture, as "screenshot.bmp" beside the program that runs.
void SaveScreenshot(vxOpenGLInteractiveArena& arena);

} // namespace mmedia
