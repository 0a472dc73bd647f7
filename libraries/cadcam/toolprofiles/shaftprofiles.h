#pragma once

#include <cadcam/toolprofiles/partprofiles.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>

/// The outlines of the cutting and of the non-cutting part, for each kind of mill, drill and tap.
///
/// They lie inside the tool by the inset: the tip that much higher, every radius that much smaller, the arbor where it
/// is. When that leaves nothing of the tool, most kinds raise misc::vxException "profile tolerance larger than
/// toolRadius".
namespace cadcam
{

struct ShaftProfiles
{
    vx2dContour<double> cuttingPart;
    vx2dContour<double> nonCuttingPart;
};

[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBarrelAdvancedMill& tool, double inset);
/// @throws misc::vxException "Corner radius too large"
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBarrelLensMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBarrelMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBarrelTangentMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBarrelTaperMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBoreBar& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxBullMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxChamferMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxCntrBore& tool, double inset);
/// @throws misc::vxException "profile flathnes to large"
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxConvexTipMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxCSink& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxCtrDrill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxDoveMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxDrill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxEndMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxFaceMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxLolMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxRadMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxReamer& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxSlotMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxSpherMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxSpotDrill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxTaperMill& tool, double inset);
[[nodiscard]] ShaftProfiles GetShaftProfiles(const vxTapTool& tool, double inset);

/// One for each part of the shaft, from the tip upwards.
[[nodiscard]] std::vector<PartProfile> GetShaftProfiles(const vxGenericRevolvedTool& tool,
                                                        const OutlinePrecision& precision);

} // namespace cadcam
