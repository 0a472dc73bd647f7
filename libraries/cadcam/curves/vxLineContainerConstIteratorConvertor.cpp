/*
 * Raises the error for dereferencing an iterator where no line begins, and builds the iterator for
 * four pairs of point and line type. operator* in the header makes the checks and calls
 * ThrowBadDereference, which picks the text for its line type and hands it to ThrowAt.
 */
#include <cadcam/curves/vxLineContainerConstIteratorConvertor.h>

#include <cadcam/errors/raising.h>

namespace cadcam
{
namespace
{

// The line type alone is enough to choose the text, as each goes with one point type. A further
// line type needs a specialisation of its own, placed before its first use.
template <class Line>
constexpr std::u16string_view Dereference;
template <>
constexpr std::u16string_view Dereference<vx2dLine<float>> =
    u"cadcam::vxLineContainerConstIteratorConvertor<struct cadcam::vxTPoint2d<float>,class cadcam::vx2dLine<float> "
    u">::operator *";
template <>
constexpr std::u16string_view Dereference<vx2dLine<double>> =
    u"cadcam::vxLineContainerConstIteratorConvertor<struct cadcam::vxTPoint2d<double>,class cadcam::vx2dLine<double> "
    u">::operator *";
template <>
constexpr std::u16string_view Dereference<vx3dLine<float>> =
    u"cadcam::vxLineContainerConstIteratorConvertor<struct cadcam::vxTPoint3d<float>,class cadcam::vx3dLine<float> "
    u">::operator *";
template <>
constexpr std::u16string_view Dereference<vx3dLine<double>> =
    u"cadcam::vxLineContainerConstIteratorConvertor<struct cadcam::vxTPoint3d<double>,class cadcam::vx3dLine<double> "
    u">::operator *";

} // namespace

template <class Point, class Line>
void vxLineContainerConstIteratorConvertor<Point, Line>::ThrowBadDereference()
{
    // Must not return: operator* would go on to read points that aren't there.
    ThrowAt(Dereference<Line>, u"Dereference of bad pointer");
}

template class vxLineContainerConstIteratorConvertor<vxTPoint2d<float>, vx2dLine<float>>;
template class vxLineContainerConstIteratorConvertor<vxTPoint2d<double>, vx2dLine<double>>;
template class vxLineContainerConstIteratorConvertor<vxTPoint3d<float>, vx3dLine<float>>;
template class vxLineContainerConstIteratorConvertor<vxTPoint3d<double>, vx3dLine<double>>;

} // namespace cadcam
