#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// Curves of the plane in files, in float and double. The number of its kind stands before each.
namespace cadcam
{

template <class T>
void Write(RecordWriter& writer, const misc::vxAutoPointer<vx2dGeometry<T>>& curve);
template <class T>
void Write(RecordWriter& writer, const vx2dContour<T>& contour);
template <class T>
void Write(RecordWriter& writer, const vx2dPolyLine<T>& polyLine);

/// @throws misc::vxException "Unknown geometric type" also for anything but a point where a curve has its points, and
/// for contours within contours that go deeper than any outline does; "Please define >> operator for ..." for splines,
/// closed contours and ellipses, and "Please setup a valid Bezier object."
template <class T>
void Read(RecordReader& reader, misc::vxAutoPointer<vx2dGeometry<T>>& curve);

/// @throws misc::vxException "Geometry type is differs from expected geometry type" for another kind of curve
template <class T>
void Read(RecordReader& reader, vx2dContour<T>& contour);
template <class T>
void Read(RecordReader& reader, vx2dPolyLine<T>& polyLine);

/// Files have any two of its opposite corners.
template <class T>
void Read(RecordReader& reader, vx2dBoundingBox<T>& box)
{
    const auto corner = reader.Take<vxTPoint2d<T>>();
    box = GetSegmentBoundingBox(corner, reader.Take<vxTPoint2d<T>>());
}

extern template void Write(RecordWriter&, const misc::vxAutoPointer<vx2dGeometry<float>>&);
extern template void Write(RecordWriter&, const misc::vxAutoPointer<vx2dGeometry<double>>&);
extern template void Write(RecordWriter&, const vx2dContour<float>&);
extern template void Write(RecordWriter&, const vx2dContour<double>&);
extern template void Write(RecordWriter&, const vx2dPolyLine<float>&);
extern template void Write(RecordWriter&, const vx2dPolyLine<double>&);
extern template void Read(RecordReader&, misc::vxAutoPointer<vx2dGeometry<float>>&);
extern template void Read(RecordReader&, misc::vxAutoPointer<vx2dGeometry<double>>&);
extern template void Read(RecordReader&, vx2dContour<float>&);
extern template void Read(RecordReader&, vx2dContour<double>&);
extern template void Read(RecordReader&, vx2dPolyLine<float>&);
extern template void Read(RecordReader&, vx2dPolyLine<double>&);

} // namespace cadcam
