#pragma once

#include <mmedia/drawing/ViewportRectangle.h>

#include <platform/PixelSize.h>

#include <functional>

namespace mmedia
{

class vxOpenGLView;
class vxOpenGLViewGraphNode;
class vxOpenGLViewGraphSeparatorNode;

/// Goes through all nodes of a view graph, each before its children.
class vxOpenGLViewGraphNodeVisitor
{
public:
    virtual ~vxOpenGLViewGraphNodeVisitor() = default;

    virtual void VisitView(vxOpenGLView&) {}
    virtual void VisitSeparator(vxOpenGLViewGraphSeparatorNode&) {}
};

/// A part of a window that is divided between several views: a view, or a separator with what lies on both sides of it.
class vxOpenGLViewGraphNode
{
public:
    /// Draws the bar of a separator.
    using BarPainter = std::function<void(const vxOpenGLViewGraphSeparatorNode&)>;

    virtual ~vxOpenGLViewGraphNode() = default;

    /// No separator that the user drags makes the node smaller.
    [[nodiscard]] virtual platform::PixelSize GetMinimumSize() const { return {100, 100}; }

    [[nodiscard]] const ViewportRectangle& GetRectangle() const noexcept { return m_rectangle; }
    void SetRectangle(const ViewportRectangle& rectangle);

    /// Whether it is the active view, or the separator that is being dragged.
    [[nodiscard]] bool IsSelected() const noexcept { return m_isSelected; }
    void SetSelected(bool isSelected);

    virtual void Accept(vxOpenGLViewGraphNodeVisitor& visitor) = 0;

    /// The view at that point; a separator when its bar is there; null outside.
    [[nodiscard]] virtual vxOpenGLViewGraphNode* FindNodeAt(const platform::PixelPoint& point);

    virtual void Draw(const BarPainter& paintBar) = 0;

protected:
    vxOpenGLViewGraphNode() = default;
    vxOpenGLViewGraphNode(const vxOpenGLViewGraphNode&) = delete;
    vxOpenGLViewGraphNode& operator=(const vxOpenGLViewGraphNode&) = delete;

private:
    /// The node has another rectangle.
    virtual void Layout() {}
    virtual void OnSelectedChanged() {}

    ViewportRectangle m_rectangle = {0, 0, 100, 100};
    bool m_isSelected = false;
};

} // namespace mmedia
