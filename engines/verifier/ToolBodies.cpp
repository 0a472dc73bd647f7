#include <engines/verifier/ToolBodies.h>

#include <cadcam/solids/visitsolid.h>
#include <cadcam/toolprofiles/getwirebody.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/turning/converttogeneric.h>

namespace verifier
{
namespace
{

using cadcam::ToolParts;

/// The outlines leave out parts that aren't round.
void CheckIsRound(const cadcam::vxTool& tool, ToolParts::Mask parts)
{
    const auto check = [&](const cadcam::vxToolPartDefinition& part)
    {
        const bool hasBody = part.GetBoundingBox(tool.GetUnits()).IsInitialized();
        if ((parts & part.GetPart()) != 0 && hasBody && part.GetSolid().GetKind() != cadcam::SolidKind::Revolved)
            throw misc::vxException(0, u"Cutting with arbors and holders that aren't round is not implemented");
    };
    check(tool.GetArbor());
    check(tool.GetHolder());
}

Bodies MakeBodies(const cadcam::vxRevolvedTool& tool, ToolParts::Mask parts, double tolerance)
{
    CheckIsRound(tool, parts);
    Bodies bodies;
    const cadcam::vxRevolvedToolApproximation outlines(tool);
    for (const cadcam::vx2dContour<double>& outline : outlines.GetBodies(parts))
        for (ConvexOutline& body : MakeConvexOutlines(outline, tolerance))
            bodies.push_back(std::move(body));
    return bodies;
}

Bodies MakeBodies(const cadcam::vxWireTool& wire, ToolParts::Mask parts, double tolerance)
{
    if (wire.GetFlag())
        return MakeBodies(cadcam::vxEndMill(cadcam::GetWireBody(wire)), parts, tolerance);
    return MakeBodies(cadcam::vxSpherMill(cadcam::GetWireBody(wire)), parts, tolerance);
}

Bodies MakeShapes(const cadcam::vxToolPartDefinition& part, double tolerance)
{
    const auto fail = [](const auto&) -> Bodies
    { throw misc::vxException(0, u"Turning with this shape of tool is not implemented"); };
    if (part.GetSolid().GetKind() == cadcam::SolidKind::Revolved &&
        !part.GetBoundingBox(part.GetUnits()).IsInitialized())
        return {}; // no body
    return cadcam::VisitSolid(
        part.GetSolid(),
        [&](const cadcam::vxExtrudedSolidDefinition& solid) -> Bodies
        {
            if (solid.GetProfile().planeAxis != cadcam::vxTPoint3d<double>{0, 1, 0})
                return fail(solid);
            return MakeConvexShapes(solid.GetProfile().elements, solid.GetPolygons().elements, tolerance);
        },
        [&](const cadcam::vxSolidDefinition& solid) { return fail(solid); });
}

Bodies MakeBodies(const cadcam::vxGenericExtrudedTool& tool, ToolParts::Mask parts, double tolerance)
{
    Bodies bodies;
    if ((parts & ToolParts::CuttingPart) != 0)
        bodies = MakeShapes(tool.GetCuttingPart(), tolerance);
    if ((parts & ToolParts::Holder) != 0)
        for (ConvexOutline& shape : MakeShapes(tool.GetHolder(), tolerance))
            bodies.push_back(std::move(shape));
    return bodies;
}

} // namespace

ToolBodies::ToolBodies(misc::vxAutoPointer<cadcam::vxTool> tool, double tolerance)
    : m_tool(std::move(tool)), m_tolerance(tolerance)
{
}

const Bodies& ToolBodies::Get(ToolParts::Mask parts)
{
    std::unique_ptr<const Bodies>& bodies = m_bodies[parts];
    if (!bodies)
        bodies = std::make_unique<const Bodies>(cadcam::VisitTool(
            *m_tool,
            [&](const cadcam::vxRevolvedTool& tool) { return MakeBodies(tool, parts, m_tolerance); },
            [&](const cadcam::vxWireTool& tool) { return MakeBodies(tool, parts, m_tolerance); },
            [&](const cadcam::vxGenericExtrudedTool& tool) { return MakeBodies(tool, parts, m_tolerance); },
            [&](const cadcam::vxTypedExtrudedTool& tool)
            { return MakeBodies(cadcam::ConvertToGenericExtrudedTool(tool, m_tolerance), parts, m_tolerance); },
            [](const cadcam::vxTool&) -> Bodies
            { throw misc::vxException(0, u"Cutting with this kind of tool is not implemented"); }));
    return *bodies;
}

bool ToolBodies::IsTurningTool() const
{
    return cadcam::VisitTool(
        *m_tool, [](const cadcam::vxExtrudedTool&) { return true; }, [](const cadcam::vxTool&) { return false; });
}

}
