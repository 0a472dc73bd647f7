#pragma once

#include <cadcam/tools/turning/vxExtrudedTool.h>

namespace cadcam
{

/// What every insert has, besides its shape.
struct ROVAN_API InsertBody
{
    vxHolderDefinition holder; ///< the tool takes over its units
    double thickness;
};

/// An insert in a turning holder. Only outlines tell where these two lie, so that its boxes are empty and its lengths
/// 0.
class ROVAN_API vxTypedExtrudedTool : public vxExtrudedTool
{
public:
    [[nodiscard]] double GetThickness() const noexcept { return m_thickness; }

    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox(ToolParts::Mask /*parts*/) const final { return {}; }

protected:
    /// @throws vxcadcamException CantMakeTypedExtrudedTool for a thickness that isn't above 0
    explicit vxTypedExtrudedTool(const InsertBody& body);

    void Scale(Units newUnits, const double& factor) override;
    [[nodiscard]] bool HasEqualValues(const vxTool& other) const override;

private:
    double m_thickness;
};

} // namespace cadcam
