#pragma once

#include <cadcam/stl/ParseSTLStream.h>

#include <misc/files/vxBinOutputStream.h>

#include <string>

/// The ASCII form of STL, which vxASTLParser describes.
namespace cadcam
{

/// @throws misc::vxException as vxASTLParser; the mesh then stays as it was
void ReadASCIISTL(const std::string& text, vxTMesh<float>& mesh, const STLReadOptions& options);

/// Six digits of each number.
void WriteASCIISTL(misc::vxBinOutputStream& stream, const vxTMesh<float>& mesh);

} // namespace cadcam
