/*
 * Turns an object type into an object of the matching class and hands it back as the common base,
 * mkdPolygonalGeometry. A new kind of part needs its own case here, or it becomes a plain
 * geometry.
 */
#include <rovan/machine/model/makepart.h>

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTailStock.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/model/mkdWorkPiece.h>

namespace rovan
{

misc::vxAutoPointer<mkdPolygonalGeometry>
MakePart(mkdObjectType type, const misc::vxstring& name, const mkdPolygonalGeometry::Mesh& mesh,
         const misc::vxstring& fileName, const misc::vxstring& associatedHeadName, mkdKinematicObject::Units units)
{
    switch (type)
    {
    case mkdObjectType::WorkPiece:
        return misc::MakeAutoPointer<mkdWorkPiece>(name, mesh, fileName, units);
    case mkdObjectType::Fixture:
        return misc::MakeAutoPointer<mkdFixture>(name, mesh, fileName, units);
    case mkdObjectType::StockGeometry:
        return misc::MakeAutoPointer<mkdStockGeometry>(name, mesh, fileName, units);
    case mkdObjectType::InitialStock:
        return misc::MakeAutoPointer<mkdInitialStock>(name, mesh, fileName, units);
    case mkdObjectType::TailStock:
        return misc::MakeAutoPointer<mkdTailStock>(name, mesh, fileName, units);
    // The head name counts only here; for the other types it is dropped.
    case mkdObjectType::WireEDMHead:
        return misc::MakeAutoPointer<mkdWireEDMHead>(name, mesh, fileName, associatedHeadName, units);
    // A type without a case, such as CoordinateTransform, gives neither null nor an error but an
    // object of the base class.
    default:
        return misc::MakeAutoPointer<mkdPolygonalGeometry>(name, mesh, fileName, units);
    }
}

} // namespace rovan
