#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <functional>
#include <vector>

namespace tpgraphic
{

/// Finds as many places on a way that the lines between them turn by no more than six degrees from one to the next. On
/// an arc they stray by less than two thousandths of its radius.
/// @param getPlace is given the share of the way that lies behind the tool, from 0 to 1
/// @param turn how far the way can bend, in degrees: what axes turn, or the angle of an arc
/// @returns them in their order, without the ends; nothing for a way that is straight
[[nodiscard]] std::vector<cadcam::vxTPoint3d<float>>
FollowBends(const std::function<cadcam::vxTPoint3d<float>(double)>& getPlace, double turn);

} // namespace tpgraphic
