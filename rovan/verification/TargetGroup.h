#pragma once

#include <rovan/machine/model/mkdStockGeometry.h>

namespace rovan
{

/// A stock of the machine, and the part that it is to become.
struct TargetGroup
{
    using Object = misc::vxAutoPointer<mkdKinematicObject>;
    using Mesh = mkdPolygonalGeometry::Mesh;

    misc::vxstring magazine; ///< from which they are mounted; empty for the machine's own
    Object workpiece;
    misc::vxAutoPointer<mkdStockGeometry> stock;
    misc::vxAutoPointer<mkdPolygonalGeometry> initialStock; ///< shows the stock as it was
};

} // namespace rovan
