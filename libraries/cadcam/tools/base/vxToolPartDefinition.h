#pragma once

#include <cadcam/solids/vxRevolvedSolidDefinition.h>
#include <cadcam/tools/base/toolparts.h>

#include <misc/core/vxAutoPointer.h>

#include <span>

namespace cadcam
{

/// One part of a tool: its shape, and which part it is. Copies have a shape of their own.
class ROVAN_API vxToolPartDefinition : public measures::vxMeasurable
{
public:
    vxToolPartDefinition(const vxToolPartDefinition& other);
    vxToolPartDefinition(vxToolPartDefinition&&) noexcept = default;
    vxToolPartDefinition& operator=(const vxToolPartDefinition& other);
    vxToolPartDefinition& operator=(vxToolPartDefinition&&) noexcept = default;
    ~vxToolPartDefinition() override = default;

    /// The same part of a tool, equal units and equal shapes.
    bool operator==(const vxToolPartDefinition& other) const;

    [[nodiscard]] ToolParts::Part GetPart() const noexcept { return m_part; }
    /// @throws misc::vxException "Accessing VX_NULL pointer" for a part that has been moved from
    [[nodiscard]] const vxSolidDefinition& GetSolid() const { return *m_solid; }

    /// Encloses the solid, in the units of the tool: parts may come in others.
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(Units toolUnits) const;

protected:
    vxToolPartDefinition(ToolParts::Part part, misc::vxAutoPointer<vxSolidDefinition> solid);

private:
    void Scale(Units newUnits, const double& factor) override;

    ToolParts::Part m_part;
    misc::vxAutoPointer<vxSolidDefinition> m_solid;
};

/// Makes sure that a holder is not taken for an arbor.
template <ToolParts::Part Part>
class ROVAN_API ToolPartOf final : public vxToolPartDefinition
{
public:
    /// No body.
    explicit ToolPartOf(Units units);

    /// Copies the solid and takes over its units.
    explicit ToolPartOf(const vxSolidDefinition& solid);

    /// A cylinder; no body without a diameter or a length.
    ToolPartOf(double diameter, double length, Units units);

    /// Turns the points, x the radius and y the height, about the tool's axis.
    ToolPartOf(std::span<const vxTPoint2d<double>> profile, Units units);
    ToolPartOf(std::initializer_list<vxTPoint2d<double>> profile, Units units)
        : ToolPartOf(std::span(profile.begin(), profile.size()), units)
    {
    }
};

extern template class ToolPartOf<ToolParts::CuttingPart>;
extern template class ToolPartOf<ToolParts::NonCuttingPart>;
extern template class ToolPartOf<ToolParts::Arbor>;
extern template class ToolPartOf<ToolParts::Holder>;

using vxCuttingPartDefinition = ToolPartOf<ToolParts::CuttingPart>;
using vxNonCuttingPartDefinition = ToolPartOf<ToolParts::NonCuttingPart>;
using vxArborDefinition = ToolPartOf<ToolParts::Arbor>;
using vxHolderDefinition = ToolPartOf<ToolParts::Holder>;

} // namespace cadcam
