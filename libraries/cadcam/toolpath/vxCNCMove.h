#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxAutoPointer.h>

#include <cstdint>

namespace cadcam
{

/// One target of a tool: where its tip goes, and how it stands, in the frame of the part.
///
/// Toolpaths consist of its kinds, vx3axMove to vx6axMove, which GetKind tells apart.
class ROVAN_API vxCNCMove
{
public:
    using Point = vxTPoint3d<double>;

    enum class Kind : std::uint32_t
    {
        Plain = 1,
        ThreeAxis,
        FiveAxis,
        SixAxis
    };

    vxCNCMove() = default;

    /// @param moveType a number of the creator's own
    /// @param parameter blended like the position, and otherwise the creator's own, too
    explicit vxCNCMove(const Point& position, const Point& orientation = {0, 0, 1}, double feedRate = 0,
                       bool flag = false, std::uint32_t moveType = 0, double parameter = 0) noexcept
        : m_position(position),
          m_orientation(orientation),
          m_feedRate(feedRate),
          m_parameter(parameter),
          m_moveType(moveType),
          m_flag(flag)
    {
    }

    vxCNCMove(const vxCNCMove&) = default;
    vxCNCMove& operator=(const vxCNCMove&) = default;
    virtual ~vxCNCMove();

    [[nodiscard]] virtual Kind GetKind() const noexcept { return Kind::Plain; }

    /// Another move of the same kind.
    [[nodiscard]] virtual misc::vxAutoPointer<vxCNCMove> Clone() const;

    [[nodiscard]] const Point& GetPosition() const noexcept { return m_position; }
    void SetPosition(const Point& position) noexcept { m_position = position; }

    /// The direction from the tip of the tool to the spindle. Not always of length 1.
    [[nodiscard]] const Point& GetOrientation() const noexcept { return m_orientation; }
    virtual void SetOrientation(const Point& orientation) { m_orientation = orientation; }

    [[nodiscard]] double GetFeedRate() const noexcept { return m_feedRate; }
    void SetFeedRate(double feedRate) noexcept { m_feedRate = feedRate; }
    [[nodiscard]] std::uint32_t GetMoveType() const noexcept { return m_moveType; }
    void SetMoveType(std::uint32_t moveType) noexcept { m_moveType = moveType; }
    [[nodiscard]] double GetParameter() const noexcept { return m_parameter; }

    /// Of rapid moves, where posting made them.
    [[nodiscard]] bool GetFlag() const noexcept { return m_flag; }

private:
    Point m_position;
    Point m_orientation{0, 0, 1};
    double m_feedRate = 0;
    double m_parameter = 0;
    std::uint32_t m_moveType = 0;
    bool m_flag = false;
};

} // namespace cadcam
