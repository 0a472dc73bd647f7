/*
 * Ties the arenas of a view graph to names, mouse and listeners. SetViewGraphContainer collects
 * the arena views and attaches one observer to the graph and one to the arenas, whose calls reach
 * the listeners through Notify. Mouse events go to the container, and the view that becomes active
 * there gets the focus. Views are plain pointers kept alive by m_graph, so the container must be
 * set again when its root is replaced. Listeners may change the graph while they are told, hence
 * the local copies of pointers.
 */
#include <mmedia/views/vxOpenGLSceneManager.h>

#include <mmedia/views/separatorbar.h>

#include <misc/core/statederrors.h>

#include <algorithm>
#include <optional>

namespace mmedia
{

class vxOpenGLSceneManager::GraphObserver final : public vxOpenGLViewGraphContainer::NotificationHandler
{
public:
    explicit GraphObserver(vxOpenGLSceneManager& manager) noexcept : m_manager(manager) {}

    void OnBeforeDraw() override
    {
        m_manager.Notify([](auto& listener) { listener.OnBeforeViewsDraw(); });
    }
    void OnAfterDraw() override
    {
        m_manager.Notify([](auto& listener) { listener.OnAfterViewsDraw(); });
        // Cleared after the listeners were told, so they can still ask for the view that was drawn
        // last.
        m_manager.m_drawingView = nullptr;
    }
    void OnActiveViewChanged(vxOpenGLView& view) override
    {
        // Views of other kinds are passed over. The arena is captured by value, so it lives on
        // even if a listener drops its view.
        if (auto* const arenaView = dynamic_cast<View*>(&view))
            m_manager.Notify([arena = arenaView->GetArena()](auto& listener)
                             { listener.OnActiveArenaChanged(*arena); });
    }

private:
    vxOpenGLSceneManager& m_manager;
};

class vxOpenGLSceneManager::SceneObserver final : public vxOpenGLSceneNotificationHandler
{
public:
    explicit SceneObserver(vxOpenGLSceneManager& manager) noexcept : m_manager(manager) {}
    void OnSceneDraw(vxOpenGLScene& scene) override { m_manager.OnSceneDraw(scene); }

private:
    vxOpenGLSceneManager& m_manager;
};

vxOpenGLSceneManager::vxOpenGLSceneManager(const Container& container)
    : m_graphObserver(misc::MakeAutoPointer<GraphObserver>(*this)),
      m_sceneObserver(misc::MakeAutoPointer<SceneObserver>(*this))
{
    // Needs both observers, as it hands them to the container and the arenas. There are no
    // listeners yet, so whoever is added later has to ask for the first focus.
    SetViewGraphContainer(container);
}

/// Arenas and graph may live longer, and must not tell who is gone.
vxOpenGLSceneManager::~vxOpenGLSceneManager()
{
    DetachObservers();
}

void vxOpenGLSceneManager::SetViewGraphContainer(const Container& container, const Arena& focused)
{
    DetachObservers();
    m_container = container;
    // The former views may go when GatherViews replaces m_graph, so nothing may point to them by
    // then.
    m_focusedView = m_hoveredView = m_drawingView = nullptr;
    GatherViews();
    if (m_container.IsNull())
        return;

    m_container->AddNotificationHandler(m_graphObserver);
    for (const Arena& arena : m_arenas)
        arena->AddNotificationHandler(m_sceneObserver);

    if (m_views.empty())
        return;
    const View* const wanted = focused.IsNull() ? nullptr : FindViewByArena(*focused);
    // The map is sorted, so its first entry has the first name. The observers are attached by now,
    // and frames drawn by the selection are told to the listeners.
    SetFocusedView(wanted != nullptr ? wanted->GetName() : m_views.begin()->first);
}

void vxOpenGLSceneManager::DetachObservers()
{
    if (!m_container.IsNull())
        m_container->RemoveNotificationHandler(m_graphObserver);
    for (const Arena& arena : m_arenas)
        arena->RemoveNotificationHandler(m_sceneObserver);
}

void vxOpenGLSceneManager::GatherViews()
{
    class Extractor final : public vxOpenGLViewGraphNodeVisitor
    {
    public:
        explicit Extractor(vxOpenGLSceneManager& manager) noexcept : m_manager(manager) {}
        void VisitView(vxOpenGLView& view) override
        {
            if (auto* const arenaView = dynamic_cast<View*>(&view))
            {
                m_manager.m_arenas.push_back(arenaView->GetArena());
                // Of views with the same name the last one visited stays here, though the arenas
                // of all are listed and observed.
                m_manager.m_views[arenaView->GetName()] = arenaView;
            }
        }

    private:
        vxOpenGLSceneManager& m_manager;
    };

    m_views.clear();
    m_arenas.clear();
    m_graph = m_container.IsNull() ? nullptr : m_container->GetRoot();
    Extractor extractor(*this);
    if (!m_graph.IsNull())
        m_graph->Accept(extractor);
}

bool vxOpenGLSceneManager::RemoveNotificationHandler(const Handler& handler)
{
    const auto found = std::ranges::find(m_listeners, handler);
    if (found == m_listeners.end())
        return false;
    // A handler that was added twice is told twice, and is gone only after the second removal.
    m_listeners.erase(found);
    return true;
}

bool vxOpenGLSceneManager::SetFocusedView(const misc::vxstring& name)
{
    View* const view = FindView(name);
    if (view == nullptr)
        return false;
    const Arena arena = view->GetArena();
    // Set before the container selects the view, because selecting draws and OnSceneDraw compares
    // with the focus.
    m_focusedView = view;
    if (!Container(m_container)->SetActiveView(*view)) // by a pointer of our own, as listeners may replace it
    {
        // The container refuses a view that its present root doesn't hold. Then nothing has the
        // focus, not even the view that had it before.
        m_focusedView = nullptr;
        return false;
    }
    Notify([&](auto& listener) { listener.OnFocusedArenaChanged(*arena); });
    return true;
}

vxOpenGLSceneManager::Arena vxOpenGLSceneManager::GetFocusedArena() const
{
    return m_focusedView != nullptr ? m_focusedView->GetArena() : Arena();
}

bool vxOpenGLSceneManager::HasFocusedArena() const
{
    // The focus itself stays during a drag; only this answer turns false.
    return !GetFocusedArena().IsNull() && !m_container.IsNull() && !m_container->IsDraggingSeparator();
}

vxOpenGLSceneManager::Arena vxOpenGLSceneManager::GetHoveredArena() const
{
    return m_hoveredView != nullptr ? m_hoveredView->GetArena() : Arena();
}

vxOpenGLSceneManager::View* vxOpenGLSceneManager::FindView(const misc::vxstring& name) const
{
    const auto found = m_views.find(name);
    return found != m_views.end() ? found->second : nullptr;
}

vxOpenGLSceneManager::View* vxOpenGLSceneManager::FindViewByArena(const vxOpenGLScene& arena) const
{
    const auto found =
        std::ranges::find_if(m_views, [&](const auto& entry) { return &*entry.second->GetArena() == &arena; });
    return found != m_views.end() ? found->second : nullptr;
}

vxOpenGLSceneManager::Arena vxOpenGLSceneManager::GetArenaByName(const misc::vxstring& name) const
{
    const View* const view = FindView(name);
    return view != nullptr ? view->GetArena() : Arena();
}

platform::PixelSize vxOpenGLSceneManager::GetViewsSize() const
{
    return m_container.IsNull() ? platform::PixelSize() : m_container->GetRootSize();
}

void vxOpenGLSceneManager::SetViewsRectangle(const ViewportRectangle& rectangle)
{
    if (!m_container.IsNull())
        m_container->SetRootRectangle(rectangle);
}

void vxOpenGLSceneManager::DrawViews()
{
    if (m_container.IsNull())
        return;
    // Bars belong to no arena and are painted on the canvas of the first one. Without a canvas
    // they are left out, but the graph is still drawn and its handlers are told.
    const vxOpenGLInteractiveArena::Canvas canvas = m_arenas.empty() ? nullptr : m_arenas.front()->GetCanvas();
    std::optional<platform::GlCanvas::PresentOnce> presentOnce;
    if (canvas)
        presentOnce.emplace(*canvas);
    Container(m_container)
        ->Draw(
            [&](const vxOpenGLViewGraphSeparatorNode& separator)
            {
                if (!canvas)
                    return;
                misc::WithStatedErrors(
                    [&]
                    {
                        const platform::GlContextScope context(canvas->GetContext());
                        if (canvas->Begin())
                            DrawSeparatorBar(separator);
                    });
            });
}

void vxOpenGLSceneManager::OnMouseMove(const platform::PixelPoint& point)
{
    if (m_container.IsNull())
        return;
    // The bar moves before the pick, so the hovered view is that of the new layout. Over a bar the
    // cast gives null.
    m_container->DragSeparator(ToGraph(point));
    m_hoveredView = dynamic_cast<View*>(m_container->PickNode(ToGraph(point)));
    if (m_container->IsDraggingSeparator())
        DrawViews();
}

void vxOpenGLSceneManager::OnButtonDown(const platform::PixelPoint& point)
{
    if (m_container.IsNull())
        return;
    const Container container = m_container;
    container->SelectAt(ToGraph(point));
    if (container != m_container)
        return; // a listener has divided the window otherwise
    View* const view = dynamic_cast<View*>(container->GetActiveView());
    const bool hasNewFocus = view != nullptr && view != m_focusedView;
    if (hasNewFocus)
    {
        m_focusedView = view;
        Notify([arena = view->GetArena()](auto& listener) { listener.OnFocusedArenaChanged(*arena); });
    }
    // A press in the view that already has the focus needs no drawing. One on a bar does, as the
    // bar changes its colour.
    if (hasNewFocus || container->IsDraggingSeparator())
        DrawViews();
}

void vxOpenGLSceneManager::OnButtonUp()
{
    if (m_container.IsNull() || !m_container->IsDraggingSeparator())
        return;
    m_container->ReleaseSeparator();
    DrawViews();
}

/// The graph counts from below.
platform::PixelPoint vxOpenGLSceneManager::ToGraph(const platform::PixelPoint& point) const
{
    // With views 600 high, a point 10 below the upper edge gets y = 590.
    return {point.x, GetViewsSize().height - point.y};
}

void vxOpenGLSceneManager::OnSceneDraw(vxOpenGLScene& scene)
{
    View* const view = FindViewByArena(scene);
    m_drawingView = view;
    if (view == nullptr)
        return;
    const Arena arena = view->GetArena();
    Notify([&](auto& listener) { listener.OnArenaDraw(*arena); });
    // Looked at anew, since a listener may have replaced the graph or moved the focus. Without the
    // test for null, two null pointers would pass as the focused view.
    if (m_drawingView != nullptr && m_drawingView == m_focusedView)
        Notify([&](auto& listener) { listener.OnFocusedArenaDraw(*arena); });
}

template <class Notification>
void vxOpenGLSceneManager::Notify(const Notification& notification) const
{
    // A listener removed during the round is still told in it; one that is added waits for the
    // next.
    for (const Handler& listener : std::vector(m_listeners)) // which may change meanwhile
        notification(*listener);
}

} // namespace mmedia
