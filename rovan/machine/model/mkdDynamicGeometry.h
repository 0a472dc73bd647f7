#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <misc/memory/vxVersionedObject.h>

namespace rovan
{

/// A geometry whose shape may change while the machine works. Each new mesh raises its version, by which collision
/// checks see that they have to look again.
class ROVAN_API mkdDynamicGeometry : public mkdPolygonalGeometry, public misc::vxVersionedObject
{
protected:
    using mkdPolygonalGeometry::mkdPolygonalGeometry;
    /// A copy counts its own changes.
    mkdDynamicGeometry(const mkdDynamicGeometry& other) : mkdPolygonalGeometry(other), vxVersionedObject() {}

    void OnMeshReplaced() override { IncreaseVersion(); }
};

} // namespace rovan
