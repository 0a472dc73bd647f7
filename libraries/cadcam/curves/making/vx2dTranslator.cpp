/*
 * Builds moved copies of curves and leaves the sources as they are. A curve of unknown kind is
 * sent to the overload for its kind, and a contour sends each element back through that choice, so
 * contours inside contours are copied to any depth.
 */
#include <cadcam/curves/making/vx2dTranslator.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/visitgeometry.h>

#include <concepts>

namespace cadcam::vx2dTranslator
{

misc::vxAutoPointer<vx2dGeometry<double>> Translate(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& vector)
{
    // The constraint keeps this handler from taking a point. Inside it the type is known, so the
    // inner call picks the overload for that kind and doesn't come back here.
    return VisitGeometry(curve,
                         [&]<class Kind>(const Kind& known) -> misc::vxAutoPointer<vx2dGeometry<double>>
                             requires(!std::same_as<Kind, vx2dPoint<double>>)
                         { return misc::MakeAutoPointer<Kind>(Translate(known, vector)); });
}

vx2dContour<double> Translate(const vx2dContour<double>& contour, const vxTPoint2d<double>& vector)
{
    vx2dContour<double> translated;
    for (const auto& element : contour.GetElements())
        translated.PushBack(Translate(*element, vector));
    return translated;
}

vx2dPolyLine<double> Translate(const vx2dPolyLine<double>& polyLine, const vxTPoint2d<double>& vector)
{
    vx2dPolyLine<double> translated;
    // The copy can have fewer points than the source, so indices of points needn't match between
    // them.
    for (const auto& point : polyLine.GetPoints())
        AppendDistinct(translated.GetPoints(), point + vector);
    return translated;
}

vx2dArc<double> Translate(const vx2dArc<double>& arc, const vxTPoint2d<double>& vector)
{
    vx2dArc<double> translated = arc;
    translated.Translate(vector);
    return translated;
}

vx2dLine<double> Translate(const vx2dLine<double>& line, const vxTPoint2d<double>& vector)
{
    return {line.GetStartPoint() + vector, line.GetEndPoint() + vector};
}

} // namespace cadcam::vx2dTranslator
