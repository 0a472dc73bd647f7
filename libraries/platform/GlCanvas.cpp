#include <platform/GlCanvas.h>

#include <platform/GlContextScope.h>
#include <platform/ViewWindow.h>

#include <GL/gl.h>

namespace platform
{

GlCanvas::GlCanvas(std::shared_ptr<ViewWindow> window, int samples, const GlContext& context)
    : m_window(std::move(window)), m_context(context ? context : GlContext::Create()), m_samples(samples)
{
    const GlContextScope scope(m_context);
    m_target = std::make_unique<GlTarget>();
}

GlCanvas::~GlCanvas() = default;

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
    if (!m_window)
    {
        glFinish();
        return;
    }
    if (m_target->GetSize().IsEmpty())
        return;
    m_target->ReadInto(m_pixels);
    m_window->Show(m_target->GetSize(), m_pixels);
}

} // namespace platform
