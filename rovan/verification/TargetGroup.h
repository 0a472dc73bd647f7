#pragma once

#include <rovan/machine/model/mkdStockGeometry.h>

namespace rovan
{

/// A stock of the machine, and the part that it is to become, if that is known.
struct TargetGroup
{
    using Object = misc::vxAutoPointer<mkdKinematicObject>;
    using Mesh = mkdPolygonalGeometry::Mesh;

    misc::vxstring magazine; ///< from which they are mounted; empty for the machine's own
    Object workpiece;        ///< null without one: then nobody can tell what is a gouge
    misc::vxAutoPointer<mkdStockGeometry> stock;
    misc::vxAutoPointer<mkdPolygonalGeometry> initialStock; ///< shows the stock as it was; may be null
};

} // namespace rovan
