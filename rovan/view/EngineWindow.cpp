/*
 * Ties a platform window to one arena view: its events close the window, redraw it or go on to the
 * interactor.
 */
#include <rovan/view/EngineWindow.h>

#include <rovan/messages/LogErrors.h>

namespace rovan
{

EngineWindow::EngineWindow(const Arena& arena, const mmedia::duZAPluginInteractor::KeyMapping& keys, const Hold& hold,
                           std::function<void()> close)
    : m_arena(arena), m_interactor(arena->GetWindow(), m_views, keys, hold), m_close(std::move(close))
{
    const auto view = misc::MakeAutoPointer<mmedia::vxOpenGLInteractiveArenaView>(arena, misc::vxstring(), false);
    view->SetRedrawCallback([](mmedia::vxOpenGLInteractiveArena& drawn) { drawn.Draw(true); });
    m_views.SetViewGraphContainer(misc::MakeAutoPointer<mmedia::vxOpenGLViewGraphContainer>(view), arena);
    arena->GetWindow()->SetHandler(
        [this, hold](const platform::WindowEvent& event)
        {
            // Kept until Handle has returned, even when that closes the window and ends this
            // object.
            const auto held = hold();
            Handle(event);
        });
}

EngineWindow::~EngineWindow()
{
    // The handler has captured this, so it must go before the members do.
    m_arena->GetWindow()->SetHandler(nullptr);
}

void EngineWindow::Handle(const platform::WindowEvent& event)
{
    using enum platform::WindowEvent::Kind;
    if (event.kind == Close)
    {
        const auto close = m_close; // it may end this object
        close();
    }
    else if (event.kind == Resize || event.kind == Paint)
        LogErrors([this] { Draw(); });
    else
        m_interactor.Handle(event);
}

void EngineWindow::Draw()
{
    const platform::PixelSize size = m_arena->GetWindow()->GetSize();
    // An empty window keeps the former size of the views. Otherwise the arena is resized before
    // the views are laid out in it, and only when the size differs.
    if (!size.IsEmpty() && size != m_views.GetViewsSize())
    {
        m_arena->Resize(size.width, size.height);
        m_views.SetViewsRectangle({0, 0, size.width, size.height});
    }
    m_views.DrawViews();
}

} // namespace rovan
