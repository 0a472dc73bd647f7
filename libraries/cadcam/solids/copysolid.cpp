#include <cadcam/solids/copysolid.h>
#include <cadcam/solids/visitsolid.h>

namespace cadcam
{

misc::vxAutoPointer<vxSolidDefinition> CopySolid(const vxSolidDefinition& solid)
{
    return VisitSolid(solid, []<class Kind>(const Kind& known) -> misc::vxAutoPointer<vxSolidDefinition>
                      { return misc::MakeAutoPointer<Kind>(known); });
}

bool IsEqual(const vxSolidDefinition& a, const vxSolidDefinition& b)
{
    if (a.GetKind() != b.GetKind())
        return false;
    return VisitSolid(a, [&]<class Kind>(const Kind& known) { return known == static_cast<const Kind&>(b); });
}

} // namespace cadcam
