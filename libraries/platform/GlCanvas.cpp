/*
 * Draws frames into an offscreen target and copies them to a window. Begin fits the target to the
 * current size and binds it; Present reads the pixels back and shows them, or only flushes without
 * a window. While a PresentOnce is open, Present merely leaves a note.
 */
#include <platform/GlCanvas.h>

#include <platform/GlContextScope.h>
#include <platform/ViewWindow.h>

#include <GL/gl.h>

#include <exception>
#include <utility>

namespace platform
{

GlCanvas::GlCanvas(std::shared_ptr<ViewWindow> window, int samples, const GlContext& context)
    : m_window(std::move(window)), m_context(context ? context : GlContext::Create()), m_samples(samples)
{
    const GlContextScope scope(m_context);
    m_target = std::make_unique<GlTarget>();
}

PixelSize GlCanvas::GetSize() const
{
    return m_window ? m_window->GetSize() : m_size;
}

bool GlCanvas::Begin()
{
    const PixelSize size = GetSize();
    if (size.IsEmpty())
        return false;
    m_target->Resize(size, m_samples);
    m_target->Bind();
    return true;
}

void GlCanvas::Present()
{
    m_isWaiting = m_scopes > 0;
    if (m_isWaiting)
        return;
    const GlContextScope scope(m_context);
    if (!m_window)
    {
        glFlush(); // who reads it waits
        return;
    }
    if (m_target->GetSize().IsEmpty())
        return;
    m_target->ReadInto(m_pixels);
    m_window->Show(m_target->GetSize(), m_pixels);
}

GlCanvas::PresentOnce::~PresentOnce()
{
    // The count must fall before Present is called, or that would only put the picture off again.
    if (--m_canvas.m_scopes > 0 || !m_canvas.m_isWaiting)
        return;
    // An exception leaving a destructor would end the process.
    try
    {
        m_canvas.Present();
    }
    catch (const std::exception&)
    {
        // The window keeps its last picture until the next frame.
    }
}

} // namespace platform
