/*
 * Makes diamond inserts and refuses sizes or holders that don't fit. Both constructors end in the
 * same checks, which run after the members are set; when one throws, no tool comes into being.
 */
#include <cadcam/tools/turning/vxDiamondTurningTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/tools/turning/cornerradii.h>
#include <cadcam/tools/turning/defaultinserts.h>
#include <cadcam/tools/turning/insertchecks.h>

namespace cadcam
{

// The lengths depend on the units, while the angle is 55 degrees in either case.
vxDiamondTurningTool::vxDiamondTurningTool(Units units)
    : vxDiamondTurningTool(defaultinserts::MakeBody(HolderInsertType::Diamond, units),
                           {.cornerRadius = defaultinserts::CornerRadius.In(units),
                            .inscribedCircleDiameter = defaultinserts::Diameter.In(units),
                            .formAngle = 55})
{
}

vxDiamondTurningTool::vxDiamondTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body),
      m_cornerRadius(sizes.cornerRadius),
      m_inscribedCircleDiameter(sizes.inscribedCircleDiameter),
      m_formAngle(sizes.formAngle)
{
    RaiseAs(codes::CantMakeDiamondTurningTool,
            [&]
            {
                // The first check that fails decides what is reported, so a wrong holder hides
                // wrong sizes.
                insertchecks::CheckHolder(body.holder, HolderInsertType::Diamond);
                CheckPositive(m_cornerRadius, codes::CornerRadiusNotPositive);
                CheckPositive(m_inscribedCircleDiameter, codes::InscribedCircleNotPositive);
                // An angle above 0 also keeps the sine above 0 by which DrawRhombus divides.
                insertchecks::CheckFormAngle(m_formAngle);
                // Reached with both lengths known to be positive.
                if (!IsCornerRadiusValid(
                        {.cornerRadius = m_cornerRadius, .inscribedCircleDiameter = m_inscribedCircleDiameter}))
                    throw vxcadcamException(codes::CornerExceedsInscribedCircle);
            });
}

} // namespace cadcam
