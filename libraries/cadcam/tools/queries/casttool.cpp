/*
 * Narrows a tool to the class that the caller expects, or throws with texts that name the failed
 * check. The public functions differ only in class and texts; two private templates do the work,
 * one for references and one for shared pointers, and the second relies on the first for its
 * check.
 */
#include <cadcam/tools/queries/casttool.h>
#include <cadcam/errors/raising.h>

#include <string>

namespace cadcam
{

namespace
{

/// @param checker what callers know the check by
template <class Kind>
const Kind& Cast(const vxTool& tool, std::u16string_view checker, std::u16string_view message)
{
    // Casting the address gives null on a mismatch, where casting the reference would throw
    // std::bad_cast instead of the error below.
    if (const auto* const known = dynamic_cast<const Kind*>(&tool))
        return *known;
    // For a wire this gives "cadcam::vxToolCaster::vxCasting2WireChecker::Default" as the place of
    // the error.
    ThrowAt(std::u16string(u"cadcam::vxToolCaster::").append(checker).append(u"::Default"), message);
}

template <class Kind>
misc::vxAutoPointer<Kind> Cast(const misc::vxAutoPointer<vxTool>& tool, std::u16string_view checker,
                               std::u16string_view message)
{
    (void)Cast<Kind>(*tool, checker, message);
    // Reached only after the reference cast has succeeded, so a mismatch has already thrown and
    // doesn't come back as a null pointer.
    return misc::DynamicPointerCast<Kind>(tool);
}

} // namespace

misc::vxAutoPointer<vxWireTool> CastToWireTool(const misc::vxAutoPointer<vxTool>& tool)
{
    return Cast<vxWireTool>(tool, u"vxCasting2WireChecker", u"vxCasting2WireChecker: Illegal casting");
}

misc::vxAutoPointer<vxRevolvedTool> CastToRevolvedTool(const misc::vxAutoPointer<vxTool>& tool)
{
    return Cast<vxRevolvedTool>(tool, u"vxCasting2RevolvedChecker", u"vxCasting2RevolvedChecker: Illegal casting");
}

misc::vxAutoPointer<vxTypedExtrudedTool> CastToTypedExtrudedTool(const misc::vxAutoPointer<vxTool>& tool)
{
    return Cast<vxTypedExtrudedTool>(
        tool, u"vxCasting2TypedExtrudedToolChecker", u"vxCasting2TypedExtrudedToolChecker: Illegal casting");
}

const vxTypedRevolvedTool& CastToTypedRevolvedTool(const vxTool& tool)
{
    return Cast<vxTypedRevolvedTool>(
        tool, u"vxCasting2TypedRevolvedChecker", u"vxCasting2TypedRevolvedChecker: illegal casting");
}

const vxGenericExtrudedTool& CastToGenericExtrudedTool(const vxTool& tool)
{
    return Cast<vxGenericExtrudedTool>(
        tool, u"vxCastingToGenericExtrudedChecker", u"vxCastingToExtrudedChecker: Illegal casting");
}

const vxGenericTool& CastToGenericTool(const vxTool& tool)
{
    return Cast<vxGenericTool>(
        tool, u"vxCastingToGenericToolChecker", u"vxCastingToGenericToolChecker: Illegal casting");
}

} // namespace cadcam
