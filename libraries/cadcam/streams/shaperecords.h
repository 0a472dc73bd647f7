#pragma once

#include <cadcam/shapes/vx3dShape.h>
#include <cadcam/streams/RecordReader.h>

/// Simple solids in files, in float and double. Nothing writes them any more.
namespace cadcam
{

/// @throws misc::vxException "Unknown geometric type", and what the constructors of the shapes do
template <class T>
void Read(RecordReader& reader, misc::vxAutoPointer<vx3dShape<T>>& shape);

extern template void Read(RecordReader&, misc::vxAutoPointer<vx3dShape<float>>&);
extern template void Read(RecordReader&, misc::vxAutoPointer<vx3dShape<double>>&);

} // namespace cadcam
