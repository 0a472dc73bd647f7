/*
 * Reads depths or colours back from the framebuffer that is drawn into, and turns OpenGL's errors
 * into exceptions. Both public readers go through ReadPixels, which clears old errors, reads by
 * way of a short-lived ReadablePixels, and then checks for new ones. If the framebuffer has
 * several samples for each pixel, ReadablePixels first resolves the rectangle into a framebuffer
 * of its own. Bindings and pixel store settings are put back before the check, so errors from that
 * are reported, too.
 */
#include <mmedia/drawing/framebuffer.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/text/AttributeScope.h>

#include <misc/core/vxException.h>

#include <array>
#include <string>

namespace mmedia
{
namespace
{

/// Lets OpenGL read plain pixels of what it draws into, and puts back the framebuffers at its end.
class ReadablePixels
{
public:
    /// @param content GL_DEPTH_BUFFER_BIT or GL_COLOR_BUFFER_BIT
    ReadablePixels(const ViewportRectangle& rectangle, GLbitfield content)
        : m_drawn(GetName(GL_DRAW_FRAMEBUFFER_BINDING)),
          m_read(GetName(GL_READ_FRAMEBUFFER_BINDING)),
          m_origin(rectangle)
    {
        // Reading has a binding of its own, which may point elsewhere. Both former names were
        // taken by the initializers above, before this changes one of them.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_drawn);
        if (IsMultisampledFramebuffer())
            Resolve(content);
    }
    ~ReadablePixels()
    {
        // Without Resolve the two names below are still 0, which OpenGL ignores when deleting.
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_drawn);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_read);
        glDeleteFramebuffers(1, &m_plain);
        glDeleteRenderbuffers(1, &m_pixels);
    }
    ReadablePixels(const ReadablePixels&) = delete;
    ReadablePixels& operator=(const ReadablePixels&) = delete;

    void Read(GLenum format, GLenum type, void* pixels) const
    {
        glReadPixels(m_origin.x, m_origin.y, m_origin.width, m_origin.height, format, type, pixels);
    }

private:
    [[nodiscard]] static GLuint GetName(GLenum binding) { return static_cast<GLuint>(GetInteger(binding)); }

    void Resolve(GLbitfield content)
    {
        const bool isDepth = content == GL_DEPTH_BUFFER_BIT;
        const GLenum attachment = isDepth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0;
        const GLint formerBuffer = GetInteger(GL_RENDERBUFFER_BINDING);
        const auto [x, y, width, height] = m_origin;

        glGenRenderbuffers(1, &m_pixels);
        glBindRenderbuffer(GL_RENDERBUFFER, m_pixels);
        // GetDepthFormat asks the framebuffer bound for reading, so this has to run before that
        // binding moves to m_plain.
        glRenderbufferStorage(GL_RENDERBUFFER, isDepth ? GetDepthFormat() : GL_RGBA8, width, height);
        glBindRenderbuffer(GL_RENDERBUFFER, static_cast<GLuint>(formerBuffer));
        glGenFramebuffers(1, &m_plain);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_plain);
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, attachment, GL_RENDERBUFFER, m_pixels);

        // The scissor would cut both the clearing and the copy, and the masks could keep the
        // clearing from writing. The scope covers these settings along with the clear values set
        // below.
        const AttributeScope attributes(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_SCISSOR_BIT);
        glDisable(GL_SCISSOR_TEST);
        glDepthMask(GL_TRUE);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        glClearDepth(1);
        glClearColor(0, 0, 0, 1);
        // Pixels that the copy doesn't write then hold depth 1 or black, the same as the values
        // ReadPixels fills in beforehand.
        glClear(content);
        // Samples can't be resolved and scaled at once, so both rectangles have the same size.
        // Depth allows no filter but GL_NEAREST.
        glBlitFramebuffer(x, y, x + width, y + height, 0, 0, width, height, content, GL_NEAREST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_plain);
        // The copy begins at 0, 0, so Read must no longer use the place in the window.
        m_origin = {0, 0, width, height};
    }

    /// Samples are only resolved into the same format.
    [[nodiscard]] static GLenum GetDepthFormat()
    {
        GLint stencilBits = 0;
        glGetFramebufferAttachmentParameteriv(
            GL_READ_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_FRAMEBUFFER_ATTACHMENT_STENCIL_SIZE, &stencilBits);
        GLint depthBits = 0;
        glGetFramebufferAttachmentParameteriv(
            GL_READ_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_FRAMEBUFFER_ATTACHMENT_DEPTH_SIZE, &depthBits);
        // With stencil bits the format has to be a combined one: 24 and 8 bits give
        // GL_DEPTH24_STENCIL8, while 24 bits alone give GL_DEPTH_COMPONENT24.
        if (stencilBits > 0)
            return depthBits > 24 ? GL_DEPTH32F_STENCIL8 : GL_DEPTH24_STENCIL8;
        return depthBits == 16 ? GL_DEPTH_COMPONENT16 : depthBits == 24 ? GL_DEPTH_COMPONENT24 : GL_DEPTH_COMPONENT32;
    }

    GLuint m_drawn;
    GLuint m_read;
    GLuint m_plain = 0;
    GLuint m_pixels = 0;
    ViewportRectangle m_origin;
};

template <class Value>
std::vector<Value> ReadPixels(const ViewportRectangle& rectangle, std::size_t valuesPerPixel, Value outside,
                              GLbitfield content, GLenum format, GLenum type)
{
    if (rectangle.width <= 0 || rectangle.height <= 0)
        return {};
    // Errors left from earlier calls would otherwise be reported by CheckGLError as if they came
    // from here.
    ForgetGLErrors();
    std::vector<Value> values(static_cast<std::size_t>(rectangle.width) * static_cast<std::size_t>(rectangle.height) *
                                  valuesPerPixel,
                              outside);
    glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
    // Rows without padding, as the vector is sized for. Five RGB pixels take 15 bytes, but with
    // the default alignment of 4 each row would begin 16 after the last, and the reading would run
    // past the end.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // The temporary ends with this statement, and its destructor puts the framebuffers back.
    ReadablePixels(rectangle, content).Read(format, type, values.data());
    glPopClientAttrib();
    CheckGLError();
    return values;
}

} // namespace

bool IsMultisampledFramebuffer()
{
    // Framebuffer 0 is the window's own, from which glReadPixels works even with several samples;
    // from others with samples it fails.
    return GetInteger(GL_DRAW_FRAMEBUFFER_BINDING) != 0 && GetInteger(GL_SAMPLES) > 1;
}

std::vector<float> ReadDepthPixels(const ViewportRectangle& rectangle)
{
    // One float for each pixel, beginning with the lowest row; 1 is the farthest depth.
    return ReadPixels(rectangle, 1, 1.0F, GL_DEPTH_BUFFER_BIT, GL_DEPTH_COMPONENT, GL_FLOAT);
}

std::vector<std::uint8_t> ReadColorPixels(const ViewportRectangle& rectangle)
{
    // Three bytes for each pixel, so 100 by 50 pixels give 15000.
    return ReadPixels(rectangle, 3, std::uint8_t(0), GL_COLOR_BUFFER_BIT, GL_RGB, GL_UNSIGNED_BYTE);
}

void ForgetGLErrors() noexcept
{
    constexpr int mostErrors = 16; // a lost context reports them without end
    for (int count = 0; count < mostErrors && glGetError() != GL_NO_ERROR; ++count)
        ;
}

void CheckGLError(const std::source_location& place)
{
    const GLenum error = glGetError();
    if (error == GL_NO_ERROR)
        return;
    // The first error is the one reported; the rest are dropped so that a later check doesn't find
    // them.
    ForgetGLErrors();
    const std::string_view path = place.file_name();
    // Without a slash find_last_of gives npos, and adding 1 wraps it to 0, so the whole name is
    // kept.
    const std::string file(path.substr(path.find_last_of("/\\") + 1));
    const auto* const text = reinterpret_cast<const char*>(gluErrorString(error));
    throw misc::vxException(0,
                            "glError at " + file + " " + std::to_string(place.line()) + ": " + std::to_string(error) +
                                " " + (text != nullptr ? text : ""));
}

} // namespace mmedia
