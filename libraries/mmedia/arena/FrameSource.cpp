#include <mmedia/arena/FrameSource.h>

#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>

#include <algorithm>

namespace mmedia
{

FrameSource::FrameSource(const ViewportRectangle& size, std::int32_t bytesPerPixel)
    : m_format{size.width - size.width % 4, size.height - size.height % 4, bytesPerPixel},
      m_frame(static_cast<std::size_t>(m_format.width) * static_cast<std::size_t>(m_format.height) *
              static_cast<std::size_t>(bytesPerPixel))
{
}

void FrameSource::GrabFrame(std::span<std::byte> frame) const
{
    const std::scoped_lock lock(m_mutex);
    std::copy_n(m_frame.begin(), std::min(frame.size(), m_frame.size()), frame.begin());
}

void FrameSource::OnCaptureError(const misc::vxException& error)
{
    const std::scoped_lock lock(m_mutex);
    m_error = error.GetCopy();
}

misc::vxAutoPointer<misc::vxException> FrameSource::TakeError()
{
    const std::scoped_lock lock(m_mutex);
    return std::exchange(m_error, nullptr);
}

void FrameSource::ReadFrame(const ViewportRectangle& view)
{
    const std::scoped_lock lock(m_mutex);
    ForgetGLErrors();
    glReadPixels(view.x,
                 view.y,
                 m_format.width,
                 m_format.height,
                 m_format.bytesPerPixel == 3 ? GL_BGR : GL_BGRA,
                 GL_UNSIGNED_BYTE,
                 m_frame.data());
    CheckGLError();
}

} // namespace mmedia
