/*
 * Copies and compares solids known only by their base class. VisitSolid finds the actual class,
 * and the generic lambdas then work with that type.
 */
#include <cadcam/solids/copysolid.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/visitsolid.h>

namespace cadcam
{

misc::vxAutoPointer<vxSolidDefinition> CopySolid(const vxSolidDefinition& solid)
{
    // The return type is spelled out because each kind would otherwise return a pointer type of
    // its own.
    return VisitSolid(solid,
                      []<class Kind>(const Kind& known) -> misc::vxAutoPointer<vxSolidDefinition>
                      { return misc::MakeAutoPointer<Kind>(known); });
}

bool IsSameSolid(const vxSolidDefinition& a, const vxSolidDefinition& b)
{
    // Must come first: the visit finds the class of a alone, and b is cast to the same one.
    if (a.GetKind() != b.GetKind())
        return false;
    return VisitSolid(a, [&]<class Kind>(const Kind& known) { return known == static_cast<const Kind&>(b); });
}

bool IsSamePlainSolid(const vxSolidDefinition& a, const vxSolidDefinition& b)
{
    // Throws just when both are such holders; one beside a mesh simply differs.
    if (a.GetKind() == b.GetKind() && a.GetKind() == SolidKind::Turning)
        throw vxcadcamException(codes::UnhandledTurningSolid);
    if (a.GetKind() == b.GetKind() && a.GetKind() == SolidKind::ContourTurning)
        throw vxcadcamException(codes::UnhandledContourTurningSolid);
    return IsSameSolid(a, b);
}

} // namespace cadcam
