/*
 * Gives a solid back as the class its caller needs, or throws. The kind that the solid reports
 * decides this, and a static_cast follows, so a class that reports the wrong kind would lead to
 * undefined behaviour. The results refer to the solid passed in and are valid as long as it is.
 */
#include <cadcam/solids/castsolid.h>
#include <cadcam/errors/raising.h>
#include <cadcam/errors/vxcadcamException.h>

#include <string>

namespace cadcam
{

namespace
{

struct KindName
{
    std::uint32_t errorCode;
    std::u16string_view className;
};

// A new kind needs a case here, or failed casts of it end in UnhandledSolid and no longer say what
// the solid was.
KindName GetName(SolidKind kind)
{
    switch (kind)
    {
    case SolidKind::Revolved:
        return {codes::UnhandledRevolvedSolid, u"vxRevolvedSolidDefinition"};
    case SolidKind::Extruded:
        return {codes::UnhandledExtrudedSolid, u"vxExtrudedSolidDefinition"};
    case SolidKind::Mesh:
        return {codes::UnhandledMeshSolid, u"vxMeshSolidDefinition"};
    case SolidKind::Turning:
        return {codes::UnhandledTurningSolid, u"vxTurningSolidDefinition"};
    case SolidKind::Wire:
        return {codes::UnhandledWireSolid, u"vxWireSolidDefinition"};
    case SolidKind::ContourTurning:
        return {codes::UnhandledContourTurningSolid, u"vxContourTurningSolidDefinition"};
    }
    throw vxcadcamException(codes::UnhandledSolid);
}

// The error number names the kind found, not the one wanted: asking for a revolved solid with a
// mesh throws UnhandledMeshSolid.
template <class Kind, SolidKind kind>
const Kind& Get(const vxSolidDefinition& solid)
{
    if (solid.GetKind() != kind)
        throw vxcadcamException(GetName(solid.GetKind()).errorCode);
    return static_cast<const Kind&>(solid);
}

} // namespace

const vxRevolvedSolidDefinition& GetRevolvedSolid(const vxSolidDefinition& solid)
{
    return Get<vxRevolvedSolidDefinition, SolidKind::Revolved>(solid);
}

const vxTurningSolidDefinition& GetTurningSolid(const vxSolidDefinition& solid)
{
    return Get<vxTurningSolidDefinition, SolidKind::Turning>(solid);
}

const vxContourTurningSolidDefinition& GetContourTurningSolid(const vxSolidDefinition& solid)
{
    return Get<vxContourTurningSolidDefinition, SolidKind::ContourTurning>(solid);
}

const vxTypedExtrudedSolidDefinition& GetTypedExtrudedSolid(const vxSolidDefinition& solid)
{
    // Both kinds of turning holder share this base class, so either will do.
    if (solid.GetKind() != SolidKind::Turning && solid.GetKind() != SolidKind::ContourTurning)
        ThrowAt(u"TypedExtrudedSolidDefinitionGetter::Default", u"Unexpected solid!");
    return static_cast<const vxTypedExtrudedSolidDefinition&>(solid);
}

const vxRevolvedSolidDefinition& CastToRevolvedSolidDefinition(const vxSolidDefinition& solid)
{
    if (solid.GetKind() == SolidKind::Revolved)
        return static_cast<const vxRevolvedSolidDefinition&>(solid);
    // A wire solid gives "Illegal conversion of vxWireSolidDefinition& to
    // vxRevolvedSolidDefinition& type object".
    std::u16string message = u"Illegal conversion of ";
    message.append(GetName(solid.GetKind()).className).append(u"& to vxRevolvedSolidDefinition& type object");
    // For this one kind the message has a prefix, so its beginning differs from that of the
    // others.
    if (solid.GetKind() == SolidKind::ContourTurning)
        message.insert(0, u"cadcam::vxCasting2SolidDefinitionChecker<double>::Visit: ");
    throw misc::vxException(0, message);
}

} // namespace cadcam
