#pragma once

#include <rovan/clif/vxCLIFMoveCommand.h>

#include <cadcam/values/vxTPoint3d.h>

/// A move along an arc, given by its radius or by its centre. What is not given is an empty pointer; copies of the
/// command share what is there.
class ROVAN_API vxCLIFArcMoveCommand : public vxCLIFMoveCommand
{
public:
    using Point = cadcam::vxTPoint3d<double>;

    [[nodiscard]] misc::vxAutoPointer<double> GetRadius() const { return m_radius; }
    [[nodiscard]] misc::vxAutoPointer<double> GetPrecisionAdjustedRadius() const { return m_adjustedRadius; }
    [[nodiscard]] misc::vxAutoPointer<Point> GetCenterPoint() const { return m_center; }
    /// The normal of the plane in which the arc lies.
    [[nodiscard]] misc::vxAutoPointer<Point> GetNormal() const { return m_normal; }
    [[nodiscard]] bool IsClockwiseForced() const noexcept { return m_isClockwiseForced; }
    [[nodiscard]] virtual std::uint32_t GetNumberOfTurns() const { return m_numberOfTurns; }

    /// Centres count only where there are no radii, normals up to 1e-12. The adjusted radius and the number of turns
    /// never count.
    bool operator==(const vxCLIFArcMoveCommand& other) const;

protected:
    vxCLIFArcMoveCommand(const AxisValues& axisValues, const misc::vxAutoPointer<double>& radius,
                         const misc::vxAutoPointer<double>& precisionAdjustedRadius,
                         const misc::vxAutoPointer<Point>& center, const misc::vxAutoPointer<Point>& normal,
                         bool isClockwiseForced, const misc::vxstring& comment, const Id& id, bool isRapid,
                         float feedRate, float time, std::uint32_t numberOfTurns);
    vxCLIFArcMoveCommand(const vxCLIFArcMoveCommand&) = default;
    vxCLIFArcMoveCommand& operator=(const vxCLIFArcMoveCommand&) = default;

private:
    misc::vxAutoPointer<double> m_radius;
    misc::vxAutoPointer<double> m_adjustedRadius;
    misc::vxAutoPointer<Point> m_center;
    misc::vxAutoPointer<Point> m_normal;
    bool m_isClockwiseForced;
    std::uint32_t m_numberOfTurns;
};
