#pragma once

#include <cadcam/solids/vxSolidDefinition.h>

namespace cadcam
{

/// On which side of the workpiece a holder works. Files hold these numbers.
enum class HolderHand : std::uint32_t
{
    Left = 0,
    Right = 1
};

/// The cross section of the part that is clamped. Files hold these numbers.
enum class ShankType : std::uint32_t
{
    Rectangular = 0,
    Cylindrical = 1 ///< reserved; no holder is made with it
};

/// The holder of a turning tool: a flat shape in the tool's x-z plane, as thick along y as its height says.
class ROVAN_API vxTypedExtrudedSolidDefinition : public vxSolidDefinition
{
public:
    /// Exactly the same numbers, as far as they are common to all holders.
    bool operator==(const vxTypedExtrudedSolidDefinition&) const = default;

    [[nodiscard]] double GetHolderHeight() const noexcept { return m_height; }
    [[nodiscard]] ShankType GetShankType() const noexcept { return m_shankType; }
    [[nodiscard]] HolderHand GetHand() const noexcept { return m_hand; }

    /// The height along y.
    [[nodiscard]] double GetHeight() const final { return GetBoundingBox().GetSizeY(); }

protected:
    /// A right-hand holder with a height of 10 mm or 0.393 inch.
    explicit vxTypedExtrudedSolidDefinition(Units units);

    /// @throws vxcadcamException UnknownHand for an unknown hand, CylindricalShankNotSupported for a cylindrical shank,
    /// UnknownShank for an unknown one, HeightNotPositive for a height that isn't above 0
    vxTypedExtrudedSolidDefinition(HolderHand hand, ShankType shankType, double height, Units units);

    vxTypedExtrudedSolidDefinition(const vxTypedExtrudedSolidDefinition&) = default;
    vxTypedExtrudedSolidDefinition& operator=(const vxTypedExtrudedSolidDefinition&) = default;

    void Scale(Units newUnits, const double& factor) override;

private:
    double m_height;
    ShankType m_shankType;
    HolderHand m_hand;
};

} // namespace cadcam
