#include <rovan/clif/vxCLIFArcMoveCommand.h>

#include <misc/core/holdequal.h>

#include <cmath>

namespace
{

using Normal = misc::vxAutoPointer<vxCLIFArcMoveCommand::Point>;

bool AreNormalsEqual(const Normal& left, const Normal& right)
{
    if (left.IsNull() || right.IsNull())
        return left.IsNull() == right.IsNull();
    const auto isNear = [](double one, double other) { return std::abs(one - other) <= 1e-12; };
    return isNear(left->x, right->x) && isNear(left->y, right->y) && isNear(left->z, right->z);
}

} // namespace

vxCLIFArcMoveCommand::vxCLIFArcMoveCommand(const AxisValues& axisValues, const misc::vxAutoPointer<double>& radius,
                                           const misc::vxAutoPointer<double>& precisionAdjustedRadius,
                                           const misc::vxAutoPointer<Point>& center,
                                           const misc::vxAutoPointer<Point>& normal, bool isClockwiseForced,
                                           const misc::vxstring& comment, const Id& id, bool isRapid, float feedRate,
                                           float time, std::uint32_t numberOfTurns)
    : vxCLIFMoveCommand(axisValues, id, comment, isRapid, feedRate, time, 0.0F, false),
      m_radius(radius),
      m_adjustedRadius(precisionAdjustedRadius),
      m_center(center),
      m_normal(normal),
      m_isClockwiseForced(isClockwiseForced),
      m_numberOfTurns(numberOfTurns)
{
}

bool vxCLIFArcMoveCommand::operator==(const vxCLIFArcMoveCommand& other) const
{
    return vxCLIFMoveCommand::operator==(other) && misc::HoldEqual(m_radius, other.m_radius) &&
           (!m_radius.IsNull() || misc::HoldEqual(m_center, other.m_center)) &&
           AreNormalsEqual(m_normal, other.m_normal) && m_isClockwiseForced == other.m_isClockwiseForced;
}
