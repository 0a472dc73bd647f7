/*
 * Holds the root of a view graph with at most one active view and one dragged bar, and tells
 * handlers when these change. SelectAt finds the node under a point and activates the view or
 * grabs the bar; DragSeparator and ReleaseSeparator carry the drag on and end it. Selecting a node
 * can draw it and call back into this class, so each pointer is changed before the node hears of
 * it, and the root is held locally meanwhile.
 */
#include <mmedia/views/vxOpenGLViewGraphContainer.h>

#include <algorithm>
#include <utility>

namespace mmedia
{

void vxOpenGLViewGraphContainer::SetRoot(const Root& root)
{
    const Root former = std::exchange(m_root, root); // what leaves it is drawn once more, and may call back
    // The dragged bar and the active view belong to the former graph. The new one starts without
    // either, even if it is the same root again.
    ReleaseSeparator();
    if (vxOpenGLView* const view = std::exchange(m_activeView, nullptr))
        view->SetSelected(false);
}

bool vxOpenGLViewGraphContainer::SetRootRectangle(const ViewportRectangle& rectangle)
{
    // The rectangle isn't kept here, so a root that is set later needs a call of its own.
    if (m_root.IsNull())
        return false;
    m_root->SetRectangle(rectangle);
    return true;
}

platform::PixelSize vxOpenGLViewGraphContainer::GetRootSize() const
{
    if (m_root.IsNull())
        return {};
    return {m_root->GetRectangle().width, m_root->GetRectangle().height};
}

vxOpenGLViewGraphNode* vxOpenGLViewGraphContainer::PickNode(const platform::PixelPoint& point) const
{
    return m_root.IsNull() ? nullptr : m_root->FindNodeAt(point);
}

bool vxOpenGLViewGraphContainer::SelectAt(const platform::PixelPoint& point)
{
    vxOpenGLViewGraphNode* const node = PickNode(point);
    if (auto* const view = dynamic_cast<vxOpenGLView*>(node))
    {
        if (view != m_activeView)
            SetActiveView(*view);
    }
    else if (auto* const separator = dynamic_cast<vxOpenGLViewGraphSeparatorNode*>(node))
        GrabSeparator(*separator);
    // True for a hit on any node, also when the view was active already and nothing changed.
    return node != nullptr;
}

void vxOpenGLViewGraphContainer::DragSeparator(const platform::PixelPoint& point)
{
    if (m_draggedSeparator != nullptr)
        m_draggedSeparator->SetRatio(m_draggedSeparator->GetRatioAt(point));
}

void vxOpenGLViewGraphContainer::ReleaseSeparator()
{
    if (vxOpenGLViewGraphSeparatorNode* const separator = std::exchange(m_draggedSeparator, nullptr))
        separator->SetSelected(false);
}

bool vxOpenGLViewGraphContainer::SetActiveView(vxOpenGLView& view)
{
    if (!Holds(view))
        return false;
    const Root root = m_root; // a handler may replace it, and with it the view
    vxOpenGLView* const former = std::exchange(m_activeView, &view);
    if (former != nullptr)
        former->SetSelected(false);
    if (m_activeView == &view) // both views are drawn, and a handler may choose another one then
        view.SetSelected(true);
    // Nothing is told when a nested call has changed the active view, or when this view was active
    // before. The result is still true, as the graph held the view on entry.
    if (m_activeView != &view || former == &view)
        return true;
    Notify([&](NotificationHandler& handler) { handler.OnNodeSelected(view); });
    Notify([&](NotificationHandler& handler) { handler.OnActiveViewChanged(view); });
    return true;
}

bool vxOpenGLViewGraphContainer::Holds(const vxOpenGLView& view) const
{
    struct Finder final : vxOpenGLViewGraphNodeVisitor
    {
        explicit Finder(const vxOpenGLView& view) noexcept : wanted(view) {}
        // Joined with or, so that views visited after the match don't undo it.
        void VisitView(vxOpenGLView& visited) override { isFound |= &visited == &wanted; }

        const vxOpenGLView& wanted;
        bool isFound = false;
    };
    Finder finder(view);
    Accept(finder);
    return finder.isFound;
}

void vxOpenGLViewGraphContainer::GrabSeparator(vxOpenGLViewGraphSeparatorNode& separator)
{
    const Root root = m_root;
    ReleaseSeparator();
    // Set before the bar is selected and handlers are told, so they find the drag begun. The
    // active view stays as it is.
    m_draggedSeparator = &separator;
    separator.SetSelected(true);
    Notify([&](NotificationHandler& handler) { handler.OnNodeSelected(separator); });
    Notify([&](NotificationHandler& handler) { handler.OnSeparatorGrabbed(separator); });
}

void vxOpenGLViewGraphContainer::Draw(const vxOpenGLViewGraphNode::BarPainter& paintBar)
{
    if (m_root.IsNull())
        return;
    // Taken before the handlers are told, so this graph is drawn even if one of them replaces the
    // root.
    const Root root = m_root;
    const auto end = [this] { Notify([](NotificationHandler& handler) { handler.OnAfterDraw(); }); };
    Notify([](NotificationHandler& handler) { handler.OnBeforeDraw(); });
    // OnAfterDraw follows also when a node throws, so handlers can end what they began in
    // OnBeforeDraw. An exception from OnBeforeDraw itself is outside and has no such call.
    try
    {
        root->Draw(paintBar);
    }
    catch (...)
    {
        end();
        throw;
    }
    end();
}

bool vxOpenGLViewGraphContainer::Accept(vxOpenGLViewGraphNodeVisitor& visitor) const
{
    if (m_root.IsNull())
        return false;
    m_root->Accept(visitor);
    return true;
}

bool vxOpenGLViewGraphContainer::RemoveNotificationHandler(const Handler& handler)
{
    const auto found = std::ranges::find(m_handlers, handler);
    if (found == m_handlers.end())
        return false;
    m_handlers.erase(found);
    return true;
}

template <class Notification>
void vxOpenGLViewGraphContainer::Notify(const Notification& notification) const
{
    // The copy also keeps a handler alive that removes itself while it is called.
    for (const Handler& handler : std::vector(m_handlers)) // which may change meanwhile
        notification(*handler);
}

} // namespace mmedia
