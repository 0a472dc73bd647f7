#pragma once

#include <cadcam/stl/ParseSTLStream.h>
#include <cadcam/stl/vxSTLColorInfo.h>

#include <misc/files/vxBinInputStream.h>
#include <misc/files/vxBinOutputStream.h>

#include <cstdint>
#include <string_view>

/// The binary form of STL: a header of free bytes, the number of facets, and the facets in 50 bytes each.
namespace cadcam
{

constexpr std::size_t STLHeaderSize = 80;

/// Whether a file with this start has as many bytes as its facets need.
[[nodiscard]] bool IsBinarySTLSize(std::string_view start, std::uint64_t size) noexcept;

/// Reads nothing of what follows the facets in the stream.
/// @throws vxSTLParserException UnexpectedEndOfStream when the stream ends inside a facet, and whatever the stream
/// raises when it ends before one
vxSTLColorInfo ReadBinarySTL(misc::vxBinInputStream& stream, vxTMesh<float>& mesh, const STLReadOptions& options);

/// @param header filled up with blanks
void WriteBinarySTL(misc::vxBinOutputStream& stream, const vxTMesh<float>& mesh, std::string_view header);

} // namespace cadcam
