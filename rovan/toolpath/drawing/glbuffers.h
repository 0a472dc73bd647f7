#pragma once

#include <cstddef>
#include <cstdint>

namespace tpgraphic
{

/// Makes a buffer of OpenGL, in the context that is current.
/// @param target a number of OpenGL, such as GL_ARRAY_BUFFER, to which nothing is bound afterwards
/// @param data null to write it later
/// @throws misc::vxException "Failed to create OpenGL buffer objects." when there is no memory for it
[[nodiscard]] std::uint32_t MakeBuffer(std::uint32_t target, std::size_t byteCount, const void* data);

} // namespace tpgraphic
