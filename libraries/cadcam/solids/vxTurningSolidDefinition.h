#pragma once

#include <cadcam/solids/vxTurningSolidDefinitionParameters.h>

namespace cadcam
{

/// A turning holder of one of the usual styles, known by its dimensions. Its outline depends on the insert, too.
class ROVAN_API vxTurningSolidDefinition final : public vxTypedExtrudedSolidDefinition
{
public:
    /// The usual holder of type 0 for the insert.
    /// @throws vxcadcamException UnknownHolderInsert for an unknown insert
    explicit vxTurningSolidDefinition(Units units, HolderInsertType insertType = HolderInsertType::Triangle);

    /// @throws vxcadcamException what the base class and vxTurningSolidDefinitionParameters::Validate do
    explicit vxTurningSolidDefinition(const vxTurningSolidDefinitionParameters& parameters);

    /// Exactly the same numbers.
    bool operator==(const vxTurningSolidDefinition&) const = default;

    [[nodiscard]] HolderInsertType GetInsertType() const noexcept { return m_insertType; }
    [[nodiscard]] std::uint32_t GetHolderType() const noexcept { return m_holderType; }
    [[nodiscard]] const HolderDimensions& GetDimensions() const noexcept { return m_dimensions; }

    [[nodiscard]] SolidKind GetKind() const noexcept override { return SolidKind::Turning; }
    /// Tells no more than the height.
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox() const override;

private:
    void Scale(Units newUnits, const double& factor) override;

    HolderInsertType m_insertType;
    std::uint32_t m_holderType;
    HolderDimensions m_dimensions;
};

} // namespace cadcam
