#pragma once

#include <cadcam/toolpath/vx5axMove.h>

#include <optional>

namespace cadcam
{

/// A move of a tool that has a side, such as a saw: it also says which way that points.
class ROVAN_API vx6axMove final : public vx5axMove
{
public:
    /// The move has no side yet.
    vx6axMove() = default;

    /// @param sideDirection at a right angle to the orientation; both of length 1. (0, 0, 0) for no side
    /// @throws misc::vxException when they aren't that
    vx6axMove(const vx5axMove& move, const Point& sideDirection);

    /// The same for a move without points of its own: they become its position and its orientation.
    vx6axMove(const vxCNCMove& move, const Point& sideDirection);

    [[nodiscard]] Kind GetKind() const noexcept override { return Kind::SixAxis; }
    [[nodiscard]] misc::vxAutoPointer<vxCNCMove> Clone() const override;

    /// Normalises the orientation, and turns the side with it as little as can be.
    /// @throws vxcadcamException NullVector for an orientation without a length, or along the side
    void SetOrientation(const Point& orientation) override;

    /// See SideAngle. Empty for a move without a side.
    [[nodiscard]] const std::optional<double>& GetSideAngle() const noexcept { return m_sideAngle; }
    void SetSideAngle(const std::optional<double>& angle) noexcept { m_sideAngle = angle; }

private:
    std::optional<double> m_sideAngle;
};

} // namespace cadcam
