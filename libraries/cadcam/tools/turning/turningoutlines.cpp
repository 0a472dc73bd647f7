/*
 * Picks the way to draw a turning tool by its concrete type and returns the insert's outline with
 * the holder's. Pointed and groove inserts are reduced to a plain record, whose type selects the
 * overloads that Draw calls; discs and regular polygons go through DrawCentred; a tool with its
 * own contours hands these over unchanged. The holder's solid is cast to the kind that the chosen
 * way needs, and the cast throws for another kind.
 */
#include <cadcam/tools/turning/turningoutlines.h>
#include <cadcam/errors/raising.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/turning/centredinserts.h>
#include <cadcam/tools/turning/grooveinsert.h>
#include <cadcam/tools/turning/pointedinserts.h>

#include <misc/numbers/fasttrigonometry.h>

namespace cadcam
{

namespace
{

TurningOutlines DrawOwnOutlines(const vxContourTurningTool& tool)
{
    // The check covers the holder alone: an insert without an outline yet comes back as an empty
    // contour.
    const vx2dContour<double>& holder = GetContourTurningSolid(tool.GetHolder().GetSolid()).GetContour();
    if (holder.GetElements().empty())
        ThrowAt(u"`anonymous-namespace'::TypedExtrudedToolHolderConverter::Visit", u"Solid can't be empty!");
    return {tool.GetContour(), holder};
}

/// @param insert one of the records that GetInsertOutline and GetHolderOutline take
template <class Insert>
TurningOutlines Draw(const vxTypedExtrudedTool& tool, const Insert& insert)
{
    const vxTurningSolidDefinition& holder = GetTurningSolid(tool.GetHolder().GetSolid());
    return {GetInsertOutline(insert, holder), GetHolderOutline(insert, holder)};
}

TurningOutlines DrawCentred(const vxTypedExtrudedTool& tool, const vx2dContour<double>& insert)
{
    // The holder's outline is derived from the finished outline of the insert, so that one has to
    // be made first.
    return {insert, GetCentredInsertHolderOutline(insert, GetTurningSolid(tool.GetHolder().GetSolid()))};
}

TurningOutlines DrawPolygon(const vxRegularTurningTool& tool, std::size_t corners)
{
    return DrawCentred(tool,
                       GetPolygonInsertOutline(corners, tool.GetInscribedCircleDiameter(), tool.GetCornerRadius()));
}

TurningOutlines DrawRhombus(const vxTypedExtrudedTool& tool, const vxDiamondTurningTool::Sizes& sizes)
{
    // Opposite sides are one diameter of the inscribed circle apart, which is side *
    // sin(formAngle). A diameter of 10 gives a side of 20 at 30 degrees, and of 10 for the square,
    // which comes here with 90.
    const double side = sizes.inscribedCircleDiameter / misc::SinDeg(sizes.formAngle);
    return Draw(tool, QuadrilateralInsert{sizes.cornerRadius, sizes.formAngle, side, side});
}

} // namespace

TurningOutlines GetTurningOutlines(const vxTypedExtrudedTool& tool)
{
    return VisitTool(
        tool,
        [](const vxContourTurningTool& drawn) { return DrawOwnOutlines(drawn); },
        [](const vxTriangleTurningTool& triangle)
        { return Draw(triangle, TriangleInsert{triangle.GetCornerRadius(), triangle.GetInscribedCircleDiameter()}); },
        [](const vxSquareTurningTool& square)
        { return DrawRhombus(square, {square.GetCornerRadius(), square.GetInscribedCircleDiameter(), 90}); },
        [](const vxDiamondTurningTool& diamond)
        {
            return DrawRhombus(
                diamond, {diamond.GetCornerRadius(), diamond.GetInscribedCircleDiameter(), diamond.GetFormAngle()});
        },
        [](const vxParallelogramTurningTool& insert)
        {
            // The width is measured square to the cutting edge, while the short side leans: width
            // 5 at 30 degrees gives 10. The cutting edge becomes the left side as seen with the
            // tip upwards, so swapping the two lengths would change how the insert lies in its
            // holder.
            const double shortSide = insert.GetWidth() / misc::SinDeg(insert.GetFormAngle());
            return Draw(insert,
                        QuadrilateralInsert{
                            insert.GetCornerRadius(), insert.GetFormAngle(), insert.GetCuttingEdgeLength(), shortSide});
        },
        [](const vxPentagonalTurningTool& pentagon) { return DrawPolygon(pentagon, 5); },
        [](const vxHexagonalTurningTool& hexagon) { return DrawPolygon(hexagon, 6); },
        [](const vxOctagonalTurningTool& octagon) { return DrawPolygon(octagon, 8); },
        [](const vxRoundTurningTool& disc) { return DrawCentred(disc, GetRoundInsertOutline(disc.GetDiameter())); },
        [](const vxGrooveTurningTool& groove) { return Draw(groove, groove.GetInsert()); });
}

} // namespace cadcam
