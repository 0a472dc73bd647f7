/*
 * Chooses the cutter by the kind of the curve: VisitGeometry finds the actual type and calls the
 * function for it, which builds the shape.
 */
#include <cadcam/cutters/vx2dCutterFactory.h>

#include <cadcam/curves/visitgeometry.h>
#include <cadcam/cutters/vx2dArcStripCutter.h>
#include <cadcam/cutters/vx2dCircleCutter.h>
#include <cadcam/cutters/vx2dRectangleCutter.h>

namespace intersect::vx2dCutterFactory
{

misc::vxAutoPointer<vx2dCutter> CreateCutter(const cadcam::vx2dGeometry<double>& curve, double halfWidth)
{
    using Cutter = misc::vxAutoPointer<vx2dCutter>;
    // Each function converts its pointer to the common base type, because the three have to agree
    // on one return type.
    return cadcam::VisitGeometry(
        curve,
        [&](const cadcam::vx2dArc<double>& arc)
        { return Cutter(misc::MakeAutoPointer<vx2dArcStripCutter>(arc, halfWidth)); },
        [&](const cadcam::vx2dLine<double>& line)
        { return Cutter(misc::MakeAutoPointer<vx2dRectangleCutter>(line, halfWidth)); },
        [&](const cadcam::vx2dPoint<double>& point)
        { return Cutter(misc::MakeAutoPointer<vx2dCircleCutter>(point.GetStartPoint(), halfWidth)); });
}

} // namespace intersect::vx2dCutterFactory
