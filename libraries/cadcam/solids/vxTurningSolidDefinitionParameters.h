#pragma once

#include <cadcam/solids/vxTypedExtrudedSolidDefinition.h>

namespace cadcam
{

/// The inserts that holders are made for. Files hold these numbers.
enum class HolderInsertType : std::uint32_t
{
    Triangle = 0,
    Diamond = 1,
    Parallelogram = 2,
    Square = 3,
    Octagonal = 4,
    Pentagonal = 5,
    Round = 6,
    Hexagonal = 7,
    Groove = 8
};

/// What a holder is measured by. The insert and the style of the holder say which of these are lengths and which are
/// angles in degrees; those without a use are 0.
struct HolderDimensions
{
    double A = 0, B = 0, C = 0, D = 0, E = 0, F = 0, G = 0, H = 0, I = 0;

    bool operator==(const HolderDimensions&) const = default;
};

/// What a turning holder is made from.
struct ROVAN_API vxTurningSolidDefinitionParameters
{
    HolderInsertType insertType = HolderInsertType::Triangle;
    std::uint32_t holderType = 0; ///< the style, one of those that there are for the insert
    ShankType shankType = ShankType::Rectangular;
    HolderHand hand = HolderHand::Right;
    double height = 0;
    HolderDimensions dimensions = {};
    measures::vxUnitsFactory::Units units = measures::vxUnitsFactory::Metric;

    /// Gives all that isn't named here the usual values for this insert, holder type and units.
    /// @throws vxcadcamException UnknownHolderInsert for an unknown insert, UnknownHolderType when it has no such
    /// holder
    void SetDefaults();

    /// Whether such a holder can be made. The hand, the shank and the height are left to the holder itself.
    /// @throws vxcadcamException UnknownHolderInsert and UnknownHolderType as above, and one for each way in which
    /// dimensions can be wrong
    void Validate() const;
};

} // namespace cadcam
