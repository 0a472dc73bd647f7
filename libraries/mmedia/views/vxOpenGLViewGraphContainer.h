#pragma once

#include <mmedia/views/vxOpenGLView.h>
#include <mmedia/views/vxOpenGLViewGraphSeparatorNode.h>

#include <vector>

namespace mmedia
{

/// A window that is divided between views. The user chooses one of them with the mouse, and drags the bars between
/// them.
///
/// Points count from the lower left corner of the window.
class vxOpenGLViewGraphContainer
{
public:
    using Root = misc::vxAutoPointer<vxOpenGLViewGraphNode>;

    class NotificationHandler
    {
    public:
        virtual ~NotificationHandler() = default;
        virtual void OnBeforeDraw() {}
        virtual void OnAfterDraw() {}
        /// A view or a separator; then comes what it means.
        virtual void OnNodeSelected(vxOpenGLViewGraphNode&) {}
        virtual void OnActiveViewChanged(vxOpenGLView&) {}
        virtual void OnSeparatorGrabbed(vxOpenGLViewGraphSeparatorNode&) {}
    };
    using Handler = misc::vxAutoPointer<NotificationHandler>;

    explicit vxOpenGLViewGraphContainer(Root root = {}) noexcept : m_root(std::move(root)) {}

    [[nodiscard]] const Root& GetRoot() const noexcept { return m_root; }
    /// No view is active afterwards.
    void SetRoot(const Root& root);

    /// @returns false without a root
    bool SetRootRectangle(const ViewportRectangle& rectangle);
    /// 0 by 0 without a root.
    [[nodiscard]] platform::PixelSize GetRootSize() const;

    /// The view at a point, or the separator whose bar is there; null for neither.
    [[nodiscard]] vxOpenGLViewGraphNode* PickNode(const platform::PixelPoint& point) const;

    /// The mouse was pressed: makes the view there the active one, or takes hold of a bar.
    /// @returns false when nothing is there
    bool SelectAt(const platform::PixelPoint& point);
    /// The mouse moved. A bar stops where a view would become too small.
    void DragSeparator(const platform::PixelPoint& point);
    void ReleaseSeparator();
    [[nodiscard]] bool IsDraggingSeparator() const noexcept { return m_draggedSeparator != nullptr; }

    /// A view that is active already is selected anew, but handlers don't hear of it.
    /// @returns false when the view isn't in the graph; nothing changes then
    bool SetActiveView(vxOpenGLView& view);
    [[nodiscard]] vxOpenGLView* GetActiveView() const noexcept { return m_activeView; }

    void Draw(const vxOpenGLViewGraphNode::BarPainter& paintBar);

    /// @returns false without a root
    bool Accept(vxOpenGLViewGraphNodeVisitor& visitor) const;

    void AddNotificationHandler(const Handler& handler) { m_handlers.push_back(handler); }
    /// @returns false when it isn't there
    bool RemoveNotificationHandler(const Handler& handler);

private:
    template <class Notification>
    void Notify(const Notification& notification) const;
    [[nodiscard]] bool Holds(const vxOpenGLView& view) const;
    void GrabSeparator(vxOpenGLViewGraphSeparatorNode& separator);

    Root m_root;
    vxOpenGLView* m_activeView = nullptr; ///< in the graph, as the separator
    vxOpenGLViewGraphSeparatorNode* m_draggedSeparator = nullptr;
    std::vector<Handler> m_handlers;
};

} // namespace mmedia
