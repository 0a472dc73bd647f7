#pragma once

#include <cadcam/tools/base/vxToolPartDefinition.h>

namespace cadcam
{

/// A cutting tool. Its tip stands at the origin and its axis is z.
///
/// A tool is complete and checked when it has been constructed, and only a change of units alters it later: threads may
/// share one. Tell the kinds apart with VisitTool.
class ROVAN_API vxTool : public measures::vxMeasurable
{
public:
    /// Whether both describe the same tool: equal units, overall length and kind, and what their kind compares.
    bool operator==(const vxTool& other) const;

    /// A tool of the same kind that changes on its own.
    [[nodiscard]] virtual misc::vxAutoPointer<vxTool> Copy() const = 0;

    /// @throws misc::vxException for wires and generic tools, which have no such part
    [[nodiscard]] virtual const vxHolderDefinition& GetHolder() const = 0;
    [[nodiscard]] virtual const vxArborDefinition& GetArbor() const = 0;

    /// Encloses the chosen parts where they stand in the tool; empty when they have no body.
    [[nodiscard]] virtual vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask parts) const = 0;

    /// How far the chosen parts reach along the axis; 0 when they have no body.
    [[nodiscard]] virtual double GetPartsLength(ToolParts::Mask parts) const;

    [[nodiscard]] double GetCuttingPartLength() const { return GetPartsLength(ToolParts::CuttingPart); }
    [[nodiscard]] double GetShaftLength() const { return GetPartsLength(ToolParts::Shaft); }
    [[nodiscard]] virtual double GetShaftAndArborLength() const
    {
        return GetPartsLength(ToolParts::Shaft | ToolParts::Arbor);
    }

    /// The place of the tool's class in ToolKinds.
    [[nodiscard]] virtual std::size_t GetKindIndex() const noexcept = 0;

protected:
    using vxMeasurable::vxMeasurable;
    vxTool(const vxTool&) = default;
    vxTool& operator=(const vxTool&) = default;

    void Scale(Units /*newUnits*/, const double& /*factor*/) override {}

    /// Over all; tools of different lengths are different.
    [[nodiscard]] virtual double GetLengthToCompare() const { return GetPartsLength(ToolParts::All); }

    /// Every class adds what it holds to Scale and to this.
    /// @param other a tool of the same kind
    [[nodiscard]] virtual bool HasEqualValues(const vxTool& /*other*/) const { return true; }
};

} // namespace cadcam
