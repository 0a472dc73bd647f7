#pragma once

#include <cadcam/errors/raising.h>
#include <cadcam/tools/revolved/vxBarrelAdvancedMill.h>
#include <cadcam/tools/revolved/vxBarrelLensMill.h>
#include <cadcam/tools/revolved/vxBarrelMill.h>
#include <cadcam/tools/revolved/vxBarrelTangentMill.h>
#include <cadcam/tools/revolved/vxBarrelTaperMill.h>
#include <cadcam/tools/revolved/vxBoreBar.h>
#include <cadcam/tools/revolved/vxBullMill.h>
#include <cadcam/tools/revolved/vxCSink.h>
#include <cadcam/tools/revolved/vxChamferMill.h>
#include <cadcam/tools/revolved/vxCntrBore.h>
#include <cadcam/tools/revolved/vxConvexTipMill.h>
#include <cadcam/tools/revolved/vxCtrDrill.h>
#include <cadcam/tools/revolved/vxDoveMill.h>
#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxFaceMill.h>
#include <cadcam/tools/revolved/vxGenericRevolvedTool.h>
#include <cadcam/tools/revolved/vxLolMill.h>
#include <cadcam/tools/revolved/vxRadMill.h>
#include <cadcam/tools/revolved/vxReamer.h>
#include <cadcam/tools/revolved/vxSlotMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/revolved/vxSpotDrill.h>
#include <cadcam/tools/revolved/vxTapLH.h>
#include <cadcam/tools/revolved/vxTapRH.h>
#include <cadcam/tools/revolved/vxTaperMill.h>

namespace cadcam
{

/// Calls the case for what the tool is.
///
///     return VisitRevolvedTool(
///         tool,
///         [](const vxDrill& drill) { return drill.GetTipAngle(); },
///         [](const vxRevolvedTool&) { return 180.0; }); // all other kinds
///
/// @throws misc::vxException "Not implemented" for a kind without a case
template <class... Functions>
decltype(auto) VisitRevolvedTool(const vxRevolvedTool& tool, Functions&&... functions)
{
    return visiting::VisitKindAt<RevolvedToolKinds, &ThrowNotImplemented>(
        tool.GetKindIndex(), tool, std::forward<Functions>(functions)...);
}

} // namespace cadcam
