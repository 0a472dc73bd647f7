/*
 * Keeps the hand, shank type and height of a holder and refuses unsupported values when it is
 * constructed. The constructor from units delegates to the full one, so its defaults pass the same
 * checks. These run in the order hand, shank, height, and the first that fails throws.
 */
#include <cadcam/solids/vxTypedExtrudedSolidDefinition.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

vxTypedExtrudedSolidDefinition::vxTypedExtrudedSolidDefinition(Units units)
    : vxTypedExtrudedSolidDefinition(HolderHand::Right, ShankType::Rectangular,
                                     units == measures::vxUnitsFactory::Metric ? 10 : 0.393, units)
{
}

vxTypedExtrudedSolidDefinition::vxTypedExtrudedSolidDefinition(HolderHand hand, ShankType shankType, double height,
                                                               Units units)
    : vxSolidDefinition(units), m_height(height), m_shankType(shankType), m_hand(hand)
{
    if (hand > HolderHand::Right)
        throw vxcadcamException(codes::UnknownHand);
    if (shankType != ShankType::Rectangular)
        throw vxcadcamException(shankType == ShankType::Cylindrical ? codes::CylindricalShankNotSupported
                                                                    : codes::UnknownShank);
    // Written as a negation so that NaN is refused, too; a test for height <= Rounding would let
    // it pass.
    if (!(height > Rounding))
        throw vxcadcamException(codes::HeightNotPositive);
}

void vxTypedExtrudedSolidDefinition::Scale(Units /*newUnits*/, const double& factor)
{
    // Hand and shank type have no size, so the height is all there is to scale here.
    m_height *= factor;
}

} // namespace cadcam
