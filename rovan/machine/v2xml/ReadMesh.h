#pragma once

#include <rovan/machine/v2xml/vxIMachineStream.h>

#include <cadcam/stl/vxSTLColorInfo.h>

namespace rovan
{

/// Replaces the points and triangles of the mesh by those of an STL file, or by what the stream provides in its place.
/// The mesh has the units of the file already.
/// @returns the colours that the file carries
/// @throws cadcam::vxSTLParserException InvalidSTLFormat also for bytes behind the last triangle, where the stream
/// minds them
/// @throws misc::vxException what else reading raises; the mesh then stays as it was
cadcam::vxSTLColorInfo ReadMesh(vxIMachineStream& stream, const misc::vxstring& path, cadcam::vxTMesh<float>& mesh);

} // namespace rovan
