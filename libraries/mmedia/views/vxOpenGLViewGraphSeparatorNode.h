#pragma once

#include <mmedia/views/vxOpenGLViewGraphNode.h>

#include <misc/core/vxAutoPointer.h>

#include <array>

namespace mmedia
{

/// Divides its part of the window between two children, with a bar between them that the user can drag.
class vxOpenGLViewGraphSeparatorNode : public vxOpenGLViewGraphNode
{
public:
    using Child = misc::vxAutoPointer<vxOpenGLViewGraphNode>;

    /// The lower or left one. Both throw misc::vxException "Accessing VX_NULL pointer" for an empty pointer.
    void SetFirstChild(const Child& child) { SetChild(0, child); }
    void SetSecondChild(const Child& child) { SetChild(1, child); }

    /// The first child's share, from 0 to 1.
    [[nodiscard]] float GetRatio() const noexcept { return m_ratio; }
    /// @returns false when one of the children would become too small; then nothing changes
    bool SetRatio(float ratio);
    [[nodiscard]] bool CanSetRatio(float ratio) const;
    /// The ratio with the bar at that point.
    [[nodiscard]] float GetRatioAt(const platform::PixelPoint& point) const noexcept;

    /// @throws misc::vxException "Accessing VX_NULL pointer" without a first child
    [[nodiscard]] ViewportRectangle GetBarRectangle() const;

    /// The children's sizes added up, in both directions.
    [[nodiscard]] platform::PixelSize GetMinimumSize() const override;
    /// Both children must be there.
    void Accept(vxOpenGLViewGraphNodeVisitor& visitor) override;
    [[nodiscard]] vxOpenGLViewGraphNode* FindNodeAt(const platform::PixelPoint& point) override;
    void Draw(const BarPainter& paintBar) override;

protected:
    enum class Direction
    {
        SideBySide,
        Stacked
    };

    /// @param width of the bar, in pixels
    vxOpenGLViewGraphSeparatorNode(Direction direction, std::int32_t width) noexcept
        : m_isStacked(direction == Direction::Stacked), m_width(width)
    {
    }

private:
    void SetChild(std::size_t index, const Child& child);
    void Layout() override;

    /// The start along the line on which the children follow each other.
    [[nodiscard]] std::int32_t ViewportRectangle::* GetStart() const noexcept
    {
        return m_isStacked ? &ViewportRectangle::y : &ViewportRectangle::x;
    }
    [[nodiscard]] std::int32_t ViewportRectangle::* GetLength() const noexcept
    {
        return m_isStacked ? &ViewportRectangle::height : &ViewportRectangle::width;
    }
    /// What a share of the whole leaves for a child.
    [[nodiscard]] std::int32_t GetChildLength(float share) const noexcept;

    bool m_isStacked;
    std::int32_t m_width;
    float m_ratio = 0.5f;
    std::array<Child, 2> m_children;
};

/// Children side by side.
class vxOpenGLViewGraphVerticalSeparatorNode final : public vxOpenGLViewGraphSeparatorNode
{
public:
    explicit vxOpenGLViewGraphVerticalSeparatorNode(std::int32_t width) noexcept
        : vxOpenGLViewGraphSeparatorNode(Direction::SideBySide, width)
    {
    }
};

/// The second child above the first.
class vxOpenGLViewGraphHorizontalSeparatorNode final : public vxOpenGLViewGraphSeparatorNode
{
public:
    explicit vxOpenGLViewGraphHorizontalSeparatorNode(std::int32_t width) noexcept
        : vxOpenGLViewGraphSeparatorNode(Direction::Stacked, width)
    {
    }
};

} // namespace mmedia
