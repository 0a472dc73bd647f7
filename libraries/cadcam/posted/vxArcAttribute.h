#pragma once

#include <cadcam/posted/MoveAttributeOf.h>
#include <cadcam/values/vxTPoint3d.h>

/// The move is an arc, or a piece of one: all pieces but the last are marked as sub-moves.
class ROVAN_API vxArcAttribute final : public opCollection::MoveAttributeOf<vxArcAttribute>
{
public:
    using Point = cadcam::vxTPoint3d<float>;

    /// In the coordinates in which the machine's parts stand while all axes are at 0. It may lie anywhere on the axis.
    [[nodiscard]] const Point& GetCenter() const noexcept { return m_center; }
    void SetCenter(const Point& center) noexcept { m_center = center; }

    /// The direction about which the tool goes, counter-clockwise as seen from its tip.
    [[nodiscard]] const Point& GetAxis() const noexcept { return m_axis; }
    void SetAxis(const Point& axis) noexcept { m_axis = axis; }

    [[nodiscard]] bool IsSubMove() const noexcept { return m_isSubMove; }
    void SetSubMove(bool isSubMove) noexcept { m_isSubMove = isSubMove; }

    /// What the whole arc takes, in seconds. Where its pieces add up to something else, their times are adjusted;
    /// 0 leaves them as they are.
    [[nodiscard]] float GetTotalTime() const noexcept { return m_totalTime; }
    void SetTotalTime(float totalTime) noexcept { m_totalTime = totalTime; }

    [[nodiscard]] bool IsReversed() const noexcept { return m_isReversed; }
    void SetReversed(bool isReversed) noexcept { m_isReversed = isReversed; }

    /// A number of the host's own.
    [[nodiscard]] float GetHostValue() const noexcept { return m_hostValue; }
    void SetHostValue(float value) noexcept { m_hostValue = value; }

    /// Up to 1e-6 in each number. Whether the arc is reversed doesn't count.
    bool operator==(const vxArcAttribute& other) const noexcept;

private:
    Point m_center;
    Point m_axis;
    bool m_isSubMove = false;
    float m_totalTime = 0;
    bool m_isReversed = false;
    float m_hostValue = 0;
};
