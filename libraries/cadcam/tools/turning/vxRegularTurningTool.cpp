/*
 * Holds what inserts with equal sides share: their two sizes and the checks on them. The derived
 * tool passes a kind, which decides the holder type expected, the error code raised and whether
 * the insert must also fit the holder's size.
 */
#include <cadcam/tools/turning/vxRegularTurningTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/tools/turning/cornerradii.h>
#include <cadcam/tools/turning/defaultinserts.h>
#include <cadcam/tools/turning/insertchecks.h>

namespace cadcam
{

vxRegularTurningTool::vxRegularTurningTool(const InsertBody& body, const Sizes& sizes, const Kind& kind)
    : vxTypedExtrudedTool(body),
      m_cornerRadius(sizes.cornerRadius),
      m_inscribedCircleDiameter(sizes.inscribedCircleDiameter)
{
    RaiseAs(kind.errorCode,
            [&]
            {
                insertchecks::CheckHolder(body.holder, kind.insertType);
                CheckPositive(sizes.cornerRadius, codes::CornerRadiusNotPositive);
                CheckPositive(sizes.inscribedCircleDiameter, codes::InscribedCircleNotPositive);
                // Compares both sizes, so it follows the checks that each is above 0. A radius of
                // 5 still fits a diameter of 10, a radius of 6 doesn't.
                if (!IsCornerRadiusValid(sizes))
                    throw vxcadcamException(codes::CornerExceedsInscribedCircle);
                // Triangles and squares are exempt from the comparison with the holder's size;
                // every other kind must pass it.
                if (kind.insertType != HolderInsertType::Triangle && kind.insertType != HolderInsertType::Square)
                    insertchecks::CheckFillsHolder(sizes.inscribedCircleDiameter, body.holder);
            });
}

vxRegularTurningTool::vxRegularTurningTool(Units units, const Kind& kind)
    : vxRegularTurningTool(defaultinserts::MakeBody(kind.insertType, units),
                           {.cornerRadius = defaultinserts::CornerRadius.In(units),
                            .inscribedCircleDiameter = defaultinserts::Diameter.In(units)},
                           kind)
{
}

} // namespace cadcam
