#pragma once

#include <cadcam/values/kindcases.h>

namespace cadcam
{

// Mills, drills and taps, described by a few dimensions.
class vxBarrelAdvancedMill;
class vxBarrelLensMill;
class vxBarrelMill;
class vxBarrelTangentMill;
class vxBarrelTaperMill;
class vxBoreBar;
class vxBullMill;
class vxChamferMill;
class vxCntrBore;
class vxConvexTipMill;
class vxCSink;
class vxCtrDrill;
class vxDoveMill;
class vxDrill;
class vxEndMill;
class vxFaceMill;
class vxLolMill;
class vxRadMill;
class vxReamer;
class vxSlotMill;
class vxSpherMill;
class vxSpotDrill;
class vxTaperMill;
class vxTapLH;
class vxTapRH;
/// A revolved tool that is drawn part by part.
class vxGenericRevolvedTool;

// Inserts of turning tools.
class vxContourTurningTool;
class vxDiamondTurningTool;
class vxGrooveTurningTool;
class vxHexagonalTurningTool;
class vxOctagonalTurningTool;
class vxParallelogramTurningTool;
class vxPentagonalTurningTool;
class vxRoundTurningTool;
class vxSquareTurningTool;
class vxTriangleTurningTool;
/// A turning tool that is drawn freely.
class vxGenericExtrudedTool;

class vxChainSawTool;
class vxGenericSawingTool;
class vxWireTool;
class vxOpticDiamondTool;
class vxSpeedShapeTool;
/// Any number of parts, each with a place of its own.
class vxGenericTool;

/// The kinds derived from vxRevolvedTool.
using RevolvedToolKinds =
    visiting::KindList<vxBarrelAdvancedMill, vxBarrelLensMill, vxBarrelMill, vxBarrelTangentMill, vxBarrelTaperMill,
                       vxBoreBar, vxBullMill, vxChamferMill, vxCntrBore, vxConvexTipMill, vxCSink, vxCtrDrill,
                       vxDoveMill, vxDrill, vxEndMill, vxFaceMill, vxLolMill, vxRadMill, vxReamer, vxSlotMill,
                       vxSpherMill, vxSpotDrill, vxTaperMill, vxTapLH, vxTapRH, vxGenericRevolvedTool>;

using OtherToolKinds =
    visiting::KindList<vxContourTurningTool, vxDiamondTurningTool, vxGrooveTurningTool, vxHexagonalTurningTool,
                       vxOctagonalTurningTool, vxParallelogramTurningTool, vxPentagonalTurningTool, vxRoundTurningTool,
                       vxSquareTurningTool, vxTriangleTurningTool, vxGenericExtrudedTool, vxChainSawTool,
                       vxGenericSawingTool, vxWireTool, vxOpticDiamondTool, vxSpeedShapeTool, vxGenericTool>;

/// Every kind of tool that there is. What treats each kind differently (VisitTool, the type codes) is made from this
/// list; a tool knows its place in it.
using ToolKinds = decltype(RevolvedToolKinds() + OtherToolKinds());

} // namespace cadcam
