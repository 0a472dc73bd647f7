#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// Meshes in files. Each stands there once, with a number; wherever else it is used, the number is enough.
namespace cadcam
{

/// For float and double. The pointer may be empty.
template <class T>
void Write(RecordWriter& writer, const vxTMesh<T>& mesh);
template <class T>
void Write(RecordWriter& writer, const misc::vxAutoPointer<vxTMesh<T>>& mesh);

/// Objects that had one mesh, or equal ones, share it again.
/// @throws vxcadcamException IndexOutOfBounds for a triangle whose corners aren't there; misc::vxException
/// InfiniteCoordinates for a coordinate beyond 3e38 in files of versions up to 100
template <class T>
void Read(RecordReader& reader, misc::vxAutoPointer<vxTMesh<T>>& mesh);

/// Where files of versions up to 788 have double meshes, and newer ones float meshes.
[[nodiscard]] misc::vxAutoPointer<vxTMesh<float>> ReadDoubleMeshAsFloat(RecordReader& reader);

extern template void Write(RecordWriter&, const vxTMesh<float>&);
extern template void Write(RecordWriter&, const vxTMesh<double>&);
extern template void Write(RecordWriter&, const misc::vxAutoPointer<vxTMesh<float>>&);
extern template void Write(RecordWriter&, const misc::vxAutoPointer<vxTMesh<double>>&);
extern template void Read(RecordReader&, misc::vxAutoPointer<vxTMesh<float>>&);
extern template void Read(RecordReader&, misc::vxAutoPointer<vxTMesh<double>>&);

} // namespace cadcam
