/*
 * Reads a simple solid by the number of its kind: Read picks a function from a table, and that one
 * takes the fields and makes the shape. The order of the statements is the layout of the file. C++
 * doesn't fix the order in which arguments are evaluated, so a constructor call contains one Take
 * at most, and the earlier fields are in locals by then.
 */
#include <cadcam/streams/shaperecords.h>

#include <cadcam/shapes/vxBox.h>
#include <cadcam/shapes/vxClosedTorus.h>
#include <cadcam/shapes/vxCone.h>
#include <cadcam/shapes/vxCylinder.h>
#include <cadcam/shapes/vxSphere.h>

namespace cadcam
{
namespace
{

template <class T>
misc::vxAutoPointer<vx3dPoint<T>> TakePoint(RecordReader& reader)
{
    return misc::MakeAutoPointer<vx3dPoint<T>>(reader.Take<vxTPoint3d<T>>());
}

template <class T>
misc::vxAutoPointer<vx3dShape<T>> ReadBox(RecordReader& reader)
{
    const auto centre = TakePoint<T>(reader);
    const auto size = reader.Take<vxTPoint3d<T>>();
    const auto axis = TakePoint<T>(reader);
    const T angle = reader.Take<T>();
    return misc::MakeAutoPointer<vxBox<T>>(centre, size.x, size.y, size.z, axis, angle);
}

template <class T>
misc::vxAutoPointer<vx3dShape<T>> ReadSphere(RecordReader& reader)
{
    const auto centre = TakePoint<T>(reader);
    return misc::MakeAutoPointer<vxSphere<T>>(centre, reader.Take<T>());
}

// The file has both centres before the radius, while the constructor wants the radius between
// them.
template <class T>
misc::vxAutoPointer<vx3dShape<T>> ReadCylinder(RecordReader& reader)
{
    const auto centre1 = TakePoint<T>(reader);
    const auto centre2 = TakePoint<T>(reader);
    const T radius = reader.Take<T>();
    return misc::MakeAutoPointer<vxCylinder<T>>(centre1, radius, centre2, reader.Take<unsigned>());
}

template <class T>
misc::vxAutoPointer<vx3dShape<T>> ReadCone(RecordReader& reader)
{
    const auto base = TakePoint<T>(reader);
    const T radius = reader.Take<T>();
    const auto tip = TakePoint<T>(reader);
    return misc::MakeAutoPointer<vxCone<T>>(base, radius, tip, reader.Take<unsigned>());
}

// Here too the orders differ: the file has two centres and then two radii, the constructor wants
// each centre with its radius.
template <class T>
misc::vxAutoPointer<vx3dShape<T>> ReadTruncatedCone(RecordReader& reader)
{
    const auto centre1 = TakePoint<T>(reader);
    const auto centre2 = TakePoint<T>(reader);
    const T radius1 = reader.Take<T>();
    const T radius2 = reader.Take<T>();
    return misc::MakeAutoPointer<vxTruncatedCone<T>>(centre1, radius1, centre2, radius2, reader.Take<unsigned>());
}

template <class T>
misc::vxAutoPointer<vx3dShape<T>> ReadClosedTorus(RecordReader& reader)
{
    const auto centre1 = TakePoint<T>(reader);
    const auto centre2 = TakePoint<T>(reader);
    return misc::MakeAutoPointer<vxClosedTorus<T>>(centre1, centre2, reader.Take<T>());
}

} // namespace

template <class T>
void Read(RecordReader& reader, misc::vxAutoPointer<vx3dShape<T>>& shape)
{
    // The position is the number in files, from 0 for a box to 5 for a closed torus, so the
    // entries must keep their places.
    constexpr std::array Kinds = {
        &ReadBox<T>, &ReadSphere<T>, &ReadCylinder<T>, &ReadCone<T>, &ReadTruncatedCone<T>, &ReadClosedTorus<T>};
    const auto kind = reader.Take<unsigned>();
    if (kind >= Kinds.size())
        throw misc::vxException(0, u"Unknown geometric type");
    // Assigned only once the solid has been read, so a failure leaves the caller's shape as it
    // was.
    shape = Kinds[kind](reader);
}

template void Read(RecordReader&, misc::vxAutoPointer<vx3dShape<float>>&);
template void Read(RecordReader&, misc::vxAutoPointer<vx3dShape<double>>&);

} // namespace cadcam
