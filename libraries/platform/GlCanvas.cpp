#include <platform/GlCanvas.h>

#include <platform/GlContextScope.h>
#include <platform/ViewWindow.h>

#include <GL/gl.h>
#include <exception>
#include <string_view>
#include <utility>

namespace platform
{
namespace
{

/// Not on a graphics card, where smooth edges take no time.
bool IsDrawnByProcessor()
{
    const auto* const name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string_view renderer = name != nullptr ? name : "";
    return renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe") || renderer.starts_with("Software");
}

} // namespace

GlCanvas::GlCanvas(std::shared_ptr<ViewWindow> window, int samples, const GlContext& context)
    : m_window(std::move(window)), m_context(context ? context : GlContext::Create()), m_samples(samples)
{
    const GlContextScope scope(m_context);
    m_target = std::make_unique<GlTarget>();
}

GlCanvas::~GlCanvas()
{
    if (!m_drawn)
        return;
    try
    {
        const GlContextScope scope(m_context);
        m_drawn.reset();
    }
    catch (const std::exception&)
    {
        // The host's context has gone, and the fence with it.
    }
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
    if (m_drawn)
        Show();
    m_target->Resize(size, m_isHurried && IsDrawnByProcessor() ? 0 : m_samples);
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
    if (m_isPatient)
        ShowOnceDrawn();
    else
        Show();
}

void GlCanvas::Show()
{
    m_drawn.reset();
    m_target->ReadInto(m_pixels);
    m_window->Show(m_target->GetSize(), m_pixels);
}

/// The pixels could be on their way at once, too. But where the processor draws, asking for them means to wait; and a
/// graphics card hands them over in a millisecond.
void GlCanvas::ShowOnceDrawn()
{
    m_drawn.emplace();
    if (!m_lookout)
        m_lookout = std::make_unique<Lookout>(*this);
    m_lookout->timer.Start();
}

GlCanvas::Lookout::Lookout(GlCanvas& canvas)
    : window(
          [&canvas](const Message&)
          {
              canvas.LookForPicture();
              return 0;
          }),
      timer(window.GetHandle(), {}, std::chrono::milliseconds(1), WindowTimer::Overlap::None)
{
}

void GlCanvas::LookForPicture()
{
    try
    {
        if (!m_drawn)
            return m_lookout->timer.Stop();
        const GlContextScope scope(m_context);
        if (m_drawn && m_drawn->HasPassed())
            Show();
        if (m_drawn)
            return;
    }
    catch (const std::exception&)
    {
        // The window keeps its last picture until the next frame.
    }
    m_lookout->timer.Stop();
}

GlCanvas::PresentOnce::~PresentOnce()
{
    if (--m_canvas.m_scopes > 0 || !m_canvas.m_isWaiting)
        return;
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
