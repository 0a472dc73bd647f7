#pragma once

#include <mmedia/drawing/ViewportRectangle.h>

#include <source_location>
#include <vector>

/// What OpenGL has drawn so far, read back.
namespace mmedia
{

/// Whether OpenGL draws several samples for each pixel, into a framebuffer that can't be read as it is. It reads a
/// window's own framebuffer in any case.
[[nodiscard]] bool IsMultisampledFramebuffer();

/// From 0 (near) to 1 (far), row by row from the lowest; 1 for pixels that aren't there.
/// @throws misc::vxException as CheckGLError
[[nodiscard]] std::vector<float> ReadDepthPixels(const ViewportRectangle& rectangle);

/// Red, green and blue of each pixel, row by row from the lowest, without gaps; black for pixels that aren't there.
/// @throws misc::vxException as CheckGLError
[[nodiscard]] std::vector<std::uint8_t> ReadColorPixels(const ViewportRectangle& rectangle);

/// To be called before a check: whoever has drawn before, such as the host, may have left errors behind.
void ForgetGLErrors() noexcept;

/// Clears all pending errors.
/// @throws misc::vxException "glError at ..." with the first of them
void CheckGLError(const std::source_location& place = std::source_location::current());

} // namespace mmedia
