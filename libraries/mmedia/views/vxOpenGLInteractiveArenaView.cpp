/*
 * Passes size, selection and drawing on from the view graph to an arena, which is drawn through a
 * replaceable callback.
 */
#include <mmedia/views/vxOpenGLInteractiveArenaView.h>

namespace mmedia
{

vxOpenGLInteractiveArenaView::vxOpenGLInteractiveArenaView(Arena arena, misc::vxstring name, bool showsSelection)
    : m_arena(std::move(arena)),
      m_name(std::move(name)),
      m_showsSelection(showsSelection),
      m_redraw([](vxOpenGLInteractiveArena& drawn) { drawn.Draw(true); })
{
}

void vxOpenGLInteractiveArenaView::DrawContent()
{
    if (m_redraw)
        m_redraw(*m_arena);
}

void vxOpenGLInteractiveArenaView::Layout()
{
    m_arena->SetViewportRectangle(GetRectangle());
}

void vxOpenGLInteractiveArenaView::OnSelectedChanged()
{
    // With the flag off the border stays as it was, yet the view is drawn all the same.
    if (m_showsSelection)
        m_arena->SetFrameBorderShown(IsSelected());
    DrawContent();
}

} // namespace mmedia
