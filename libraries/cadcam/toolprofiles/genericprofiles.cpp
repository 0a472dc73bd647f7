#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/toolprofiles/shaftprofiles.h>

#include <misc/core/numbertext.h>

namespace cadcam
{

namespace
{

/// @param name by which the user is told which part is at fault
vx2dContour<double> JoinParts(const std::vector<vxToolShaft::PlacedPart>& parts, const misc::vxstring& name,
                              const OutlinePrecision& precision)
{
    vx2dContour<double> joined;
    std::size_t number = 0;
    for (const auto& [part, baseHeight] : parts)
        try
        {
            ++number;
            JoinProfile(joined, GetStandingProfile(part, baseHeight, precision));
        }
        catch (const vxcadcamException& failed)
        {
            if (failed.GetErrorCode() != 2179)
                throw;
            throw misc::vxException(2179, failed.GetMessage() + u" (" + name + u": " + misc::ToString(number) + u")");
        }
    return joined;
}

} // namespace

ShaftProfiles GetShaftProfiles(const vxGenericRevolvedTool& tool, const OutlinePrecision& precision)
{
    return {.cuttingPart = JoinParts(tool.GetCuttingParts(), u"Shaft: CuttingPart", precision),
            .nonCuttingPart = JoinParts(tool.GetNonCuttingParts(), u"Shaft: NonCuttingPart", precision)};
}

} // namespace cadcam
