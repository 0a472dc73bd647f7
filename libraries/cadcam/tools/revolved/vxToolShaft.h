#pragma once

#include <cadcam/tools/base/vxToolPartDefinition.h>

#include <vector>

namespace cadcam
{

/// The cutting and the other parts between the tip of a tool and its arbor, each revolved and standing on the one
/// before it.
class ROVAN_API vxToolShaft
{
public:
    /// Lasts as long as the shaft does, unchanged.
    struct PlacedPart
    {
        const vxToolPartDefinition& part;
        double baseHeight; ///< where the origin of the part stands, above the tip
    };

    vxToolShaft() = default;

    /// @param parts from the tip upwards
    /// @throws vxcadcamException InvalidShaftArbor for an arbor, InvalidShaftHolder for a holder, the number for its
    /// kind of solid for a part that isn't revolved (as GetRevolvedSolid), NegativeXInCuttingPart, InvalidCuttingPart
    /// or InvalidNonCuttingPart for an unsound profile
    explicit vxToolShaft(std::vector<vxToolPartDefinition> parts);

    /// The same parts in the same order and places.
    bool operator==(const vxToolShaft& other) const;

    [[nodiscard]] const std::vector<vxToolPartDefinition>& GetParts() const noexcept { return m_parts; }

    /// The chosen parts, from the tip upwards.
    [[nodiscard]] std::vector<PlacedPart> GetPlacedParts(ToolParts::Mask chosen) const;

    /// Encloses the chosen parts where they stand.
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask chosen) const;

    /// Of the cutting parts, where they are widest; 0 without any.
    [[nodiscard]] double GetMaxCuttingDiameter() const;

    /// How low the parts reach; 0 without a body.
    [[nodiscard]] double GetMinHeight() const;

    void SetUnits(measures::vxMeasurable::Units units, bool keepNumbers);

private:
    std::vector<vxToolPartDefinition> m_parts;
};

} // namespace cadcam
