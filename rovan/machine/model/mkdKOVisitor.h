#pragma once

#include <platform/export.h>

#include <type_traits>

namespace rovan
{

class mkdMountAdapter;
class mkdWireEDMHead;
class mkdInitialStock;
class mkdTailStock;
class mkdStockGeometry;
class mkdFixture;
class mkdWorkPiece;
class mkdTranslationalAxis;
class mkdRotationalAxis;
class mkdRevolvingSet;
class mkdCoordinateTransform;
class mkdHeldTool;
class mkdToolpathGeometry;
class mkdPolygonalGeometry;

/// Does something else with each kind of object. An object calls the visit of its own class only: a fixture
/// is not visited as the polygonal geometry that it also is.
template <bool IsConst>
class ROVAN_API mkdObjectVisitor
{
public:
    template <class Kind>
    using Visited = std::conditional_t<IsConst, const Kind, Kind>;

    virtual ~mkdObjectVisitor() = default;

    virtual void Visit(Visited<mkdMountAdapter>& adapter) = 0;
    virtual void Visit(Visited<mkdWireEDMHead>& head) = 0;
    virtual void Visit(Visited<mkdInitialStock>& stock) = 0;
    virtual void Visit(Visited<mkdTailStock>& tailStock) = 0;
    virtual void Visit(Visited<mkdStockGeometry>& stock) = 0;
    virtual void Visit(Visited<mkdFixture>& fixture) = 0;
    virtual void Visit(Visited<mkdWorkPiece>& workPiece) = 0;
    virtual void Visit(Visited<mkdTranslationalAxis>& axis) = 0;
    virtual void Visit(Visited<mkdRotationalAxis>& axis) = 0;
    virtual void Visit(Visited<mkdRevolvingSet>& set) = 0;
    virtual void Visit(Visited<mkdCoordinateTransform>& transform) = 0;
    virtual void Visit(Visited<mkdHeldTool>& tool) = 0;
    virtual void Visit(Visited<mkdToolpathGeometry>& toolpath) = 0;
    virtual void Visit(Visited<mkdPolygonalGeometry>& geometry) = 0;
};

using mkdKOVisitor = mkdObjectVisitor<false>;
using mkdKOConstVisitor = mkdObjectVisitor<true>;

} // namespace rovan
