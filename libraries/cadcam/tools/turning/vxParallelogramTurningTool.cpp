/*
 * Builds parallelogram inserts, from given sizes or from usual ones. The usual sizes pass through
 * the same checks as given ones, and any failure is raised as CantMakeParallelogramTurningTool.
 */
#include <cadcam/tools/turning/vxParallelogramTurningTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/tools/turning/cornerradii.h>
#include <cadcam/tools/turning/defaultinserts.h>
#include <cadcam/tools/turning/insertchecks.h>

namespace cadcam
{

// Body and lengths are all taken in the same units, because the tool gets its units from the
// holder in the body.
vxParallelogramTurningTool::vxParallelogramTurningTool(Units units)
    : vxParallelogramTurningTool(defaultinserts::MakeBody(HolderInsertType::Parallelogram, units),
                                 {.cornerRadius = defaultinserts::CornerRadius.In(units),
                                  .formAngle = 85,
                                  .width = defaultinserts::Diameter.In(units),
                                  .cuttingEdgeLength = defaultinserts::Length{12, 0.47}.In(units)})
{
}

vxParallelogramTurningTool::vxParallelogramTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body),
      m_cornerRadius(sizes.cornerRadius),
      m_formAngle(sizes.formAngle),
      m_width(sizes.width),
      m_cuttingEdgeLength(sizes.cuttingEdgeLength)
{
    RaiseAs(codes::CantMakeParallelogramTurningTool,
            [&]
            {
                // The holder comes first, then each size alone, and last whether the corner radius
                // has room, which depends on several sizes together.
                insertchecks::CheckHolder(body.holder, HolderInsertType::Parallelogram);
                CheckPositive(m_cornerRadius, codes::CornerRadiusNotPositive);
                insertchecks::CheckFormAngle(m_formAngle);
                CheckPositive(m_width, codes::WidthNotPositive);
                CheckPositive(m_cuttingEdgeLength, codes::CuttingEdgeNotPositive);
                if (!IsCornerRadiusValid(sizes))
                    throw vxcadcamException(codes::InvalidInsertCorner);
            });
}

} // namespace cadcam
