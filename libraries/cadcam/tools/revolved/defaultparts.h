#pragma once

#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

#include <vector>

/// Parts of the tools that exist before anybody has given their dimensions. In millimetres.
namespace cadcam::defaultparts
{

/// The holder of most mills.
/// @param innerRadius where the arbor enters it
[[nodiscard]] vxHolderDefinition MakeHolder(double innerRadius = 6);

struct MillSizes
{
    double diameter;
    double fluteLength;
    double shoulderLength;
    std::vector<vxTPoint2d<double>> arbor = {{5, 0}, {6, 10}}; ///< radius and height: a short cone
    double holderRadius = 6;                                   ///< where the arbor enters the holder
};
[[nodiscard]] MillBody MakeMill(const MillSizes& sizes);

/// A mill as wide and long as one millimetre, without a holder.
[[nodiscard]] MillBody MakeSmallMill();

} // namespace cadcam::defaultparts
