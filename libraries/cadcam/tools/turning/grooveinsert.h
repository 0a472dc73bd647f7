#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/tools/turning/vxGrooveTurningTool.h>

namespace cadcam
{

/// The outlines lie as they do in the machine, with the centre of the arc at the tooth's left end at the origin; for
/// type 1, one corner radius to the left of it.
/// @throws misc::vxException "...: Unexpected groove tool insert type."
[[nodiscard]] vx2dContour<double> GetInsertOutline(const GrooveInsert& insert, const vxTurningSolidDefinition& holder);

/// Begins where the tooth does, so that the insert's body lies over the holder.
/// @throws misc::vxException "...: Unexpected groove insert solid definition type." for a holder made for other inserts
[[nodiscard]] vx2dContour<double> GetHolderOutline(const GrooveInsert& insert, const vxTurningSolidDefinition& holder);

} // namespace cadcam
