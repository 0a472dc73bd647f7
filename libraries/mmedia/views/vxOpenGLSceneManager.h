#pragma once

#include <mmedia/views/vxOpenGLInteractiveArenaView.h>
#include <mmedia/views/vxOpenGLViewGraphContainer.h>

#include <map>

namespace mmedia
{

/// Several arenas in one window: knows which one the user works with, and which one the mouse is over.
///
/// It handles the mouse in pixels from the upper left corner of the window.
class vxOpenGLSceneManager
{
public:
    using Container = misc::vxAutoPointer<vxOpenGLViewGraphContainer>;
    using View = vxOpenGLInteractiveArenaView;
    using Arena = View::Arena;

    class NotificationHandler
    {
    public:
        virtual ~NotificationHandler() = default;
        virtual void OnBeforeViewsDraw() {}
        virtual void OnAfterViewsDraw() {}
        /// An arena begins a frame; the focused one is told by both.
        virtual void OnArenaDraw(vxOpenGLInteractiveArena&) {}
        virtual void OnFocusedArenaDraw(vxOpenGLInteractiveArena&) {}
        /// Another view of the graph was selected. The focus follows.
        virtual void OnActiveArenaChanged(vxOpenGLInteractiveArena&) {}
        virtual void OnFocusedArenaChanged(vxOpenGLInteractiveArena&) {}
    };
    using Handler = misc::vxAutoPointer<NotificationHandler>;

    explicit vxOpenGLSceneManager(const Container& container = {});
    ~vxOpenGLSceneManager();
    vxOpenGLSceneManager(const vxOpenGLSceneManager&) = delete;
    vxOpenGLSceneManager& operator=(const vxOpenGLSceneManager&) = delete;

    /// Also after the container got another root. The view of the arena gets the focus, or else the first by name.
    void SetViewGraphContainer(const Container& container, const Arena& focused = {});
    [[nodiscard]] const Container& GetViewGraphContainer() const noexcept { return m_container; }

    void AddNotificationHandler(const Handler& handler) { m_listeners.push_back(handler); }
    /// @returns false when it isn't there
    bool RemoveNotificationHandler(const Handler& handler);

    /// @returns false when there is no such view; nothing changes then
    bool SetFocusedView(const misc::vxstring& name);
    /// Null when there is none, as with all that return a pointer.
    [[nodiscard]] View* GetFocusedView() const noexcept { return m_focusedView; }
    [[nodiscard]] Arena GetFocusedArena() const;
    /// Whether the user can work with an arena now; not while a bar is dragged.
    [[nodiscard]] bool HasFocusedArena() const;

    /// Under the mouse.
    [[nodiscard]] View* GetHoveredView() const noexcept { return m_hoveredView; }
    [[nodiscard]] Arena GetHoveredArena() const;
    /// The view that began a frame last, until all have been drawn.
    [[nodiscard]] View* GetDrawingView() const noexcept { return m_drawingView; }

    [[nodiscard]] View* FindView(const misc::vxstring& name) const;
    [[nodiscard]] View* FindViewByArena(const vxOpenGLScene& arena) const;
    [[nodiscard]] Arena GetArenaByName(const misc::vxstring& name) const;

    /// 0 by 0 without views.
    [[nodiscard]] platform::PixelSize GetViewsSize() const;
    void SetViewsRectangle(const ViewportRectangle& rectangle);
    void DrawViews();

    void OnMouseMove(const platform::PixelPoint& point);
    void OnButtonDown(const platform::PixelPoint& point);
    void OnButtonUp();

private:
    class GraphObserver;
    class SceneObserver;

    template <class Notification>
    void Notify(const Notification& notification) const;
    void DetachObservers();
    void GatherViews();
    [[nodiscard]] platform::PixelPoint ToGraph(const platform::PixelPoint& point) const;
    void OnSceneDraw(vxOpenGLScene& scene);

    Container m_container;
    vxOpenGLViewGraphContainer::Root m_graph; ///< keeps the views below, also when the container has another one
    std::map<misc::vxstring, View*> m_views;
    std::vector<Arena> m_arenas; ///< in the order of the graph
    View* m_focusedView = nullptr;
    View* m_hoveredView = nullptr;
    View* m_drawingView = nullptr;
    vxOpenGLViewGraphContainer::Handler m_graphObserver;
    vxOpenGLScene::SceneHandler m_sceneObserver;
    std::vector<Handler> m_listeners;
};

} // namespace mmedia
