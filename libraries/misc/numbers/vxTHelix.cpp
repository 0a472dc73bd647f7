#include <misc/numbers/vxTHelix.h>

#include <misc/numbers/vxTCSijkGetter.h>

namespace geoDef
{

vxTHelix<double> MakeHelixFromArc(const vxTArcCircle<double>& arc, double risePerRadian,
                                  vxTSpaceLocation<double>::Parent parent)
{
    vxTCSijkGetter<double> axes;
    arc.GetCoordSystem().AcceptVisitor(axes);
    return {{arc.GetBase().radius, risePerRadian, arc.GetBase().sweepAngle},
            vxTijkCoordSystem3d<double>(axes.origin, axes.i, axes.j, axes.k),
            std::move(parent)};
}

} // namespace geoDef
