#pragma once

#include <cadcam/solids/vxTurningSolidDefinitionParameters.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

/// What inserts are like before anybody has given their dimensions.
namespace cadcam::defaultinserts
{

using Units = measures::vxMeasurable::Units;

/// Catalogues round inches, so that neither number follows from the other.
struct Length
{
    double millimetres;
    double inches;

    [[nodiscard]] double In(Units units) const noexcept
    {
        return units == measures::vxUnitsFactory::Metric ? millimetres : inches;
    }
};

constexpr Length Thickness = {3, 0.11};
constexpr Length CornerRadius = {1, 0.039};
constexpr Length Diameter = {10, 0.39};

/// An insert of the usual thickness in the usual holder for its shape.
[[nodiscard]] InsertBody MakeBody(HolderInsertType insertType, Units units);

} // namespace cadcam::defaultinserts
