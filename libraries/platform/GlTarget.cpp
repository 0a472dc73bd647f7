#include <platform/GlTarget.h>

#include <platform/GlTargetScope.h>
#include <platform/systemerror.h>

#include <algorithm>
#include <array>

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>

namespace platform
{
namespace
{

/// The first number, where OpenGL has several.
int GetValue(GLenum name)
{
    std::array<GLint, 4> values{};
    glGetIntegerv(name, values.data());
    return values[0];
}

/// Reads pixels without gaps into plain memory, whatever the frame has set up for its own transfers.
class PlainPixelsScope
{
public:
    PlainPixelsScope()
    {
        glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        for (const GLenum setting : {GL_PACK_ROW_LENGTH, GL_PACK_SKIP_PIXELS, GL_PACK_SKIP_ROWS, GL_PACK_SWAP_BYTES})
            glPixelStorei(setting, 0);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
    }
    ~PlainPixelsScope() { glPopClientAttrib(); }
    PlainPixelsScope(const PlainPixelsScope&) = delete;
    PlainPixelsScope& operator=(const PlainPixelsScope&) = delete;
};

/// A scissor also cuts what is copied between framebuffers, and what is cleared.
class NoScissorScope
{
public:
    NoScissorScope() : m_wasOn(glIsEnabled(GL_SCISSOR_TEST) == GL_TRUE) { glDisable(GL_SCISSOR_TEST); }
    ~NoScissorScope()
    {
        if (m_wasOn)
            glEnable(GL_SCISSOR_TEST);
    }
    NoScissorScope(const NoScissorScope&) = delete;
    NoScissorScope& operator=(const NoScissorScope&) = delete;

private:
    bool m_wasOn;
};

/// More samples than fit into a gigabyte aren't worth it: the machine needs its memory for other things, too.
bool IsTooMuch(const PixelSize& size, int samples)
{
    constexpr std::int64_t BytesOfSample = 8; // colour and depth
    return BytesOfSample * samples * size.width * size.height > std::int64_t{1} << 30;
}

/// How many samples each pixel can have, the best number first. The last one is 0.
std::vector<int> ListSampleCounts(const PixelSize& size, int wanted)
{
    std::vector<int> counts;
    if (wanted > 1)
    {
        std::array<GLint, 16> known{};
        glGetInternalformativ(GL_RENDERBUFFER, GL_RGBA8, GL_SAMPLES, static_cast<GLsizei>(known.size()), known.data());
        counts.assign(known.begin(), std::ranges::find(known, 0)); // none where OpenGL is older than this question
        if (counts.empty())
            counts.push_back(GetValue(GL_MAX_SAMPLES));
        while (counts.size() > 1 && counts[1] >= wanted)
            counts.erase(counts.begin());
        std::erase_if(counts, [&size](int count) { return count <= 1 || IsTooMuch(size, count); });
    }
    counts.push_back(0);
    return counts;
}

void AddBuffer(std::uint32_t& buffer, GLenum format, GLenum place, const PixelSize& size, int samples)
{
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.width, size.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
}

/// @param target gets red, green and blue of each
void CopyRow(std::span<const std::uint32_t> pixels, std::uint8_t* target)
{
    for (const std::uint32_t pixel : pixels)
        for (const int place : {16, 8, 0})
            *target++ = static_cast<std::uint8_t>(pixel >> place);
}

} // namespace

GlTarget::GlTarget() : m_context(GlContext::GetCurrent()) {}

GlTarget::~GlTarget()
{
    const GlContext former = GlContext::GetCurrent();
    if (!(former == m_context) && !(m_context.IsOwn() && m_context.MakeCurrent()))
        return;
    Delete(m_drawn);
    Delete(m_plain);
    if (!(former == m_context))
        former.MakeCurrent();
}

void GlTarget::Delete(Buffers& buffers) noexcept
{
    glDeleteFramebuffers(1, &buffers.framebuffer);
    glDeleteRenderbuffers(1, &buffers.color);
    glDeleteRenderbuffers(1, &buffers.depth);
    buffers = {};
}

/// Whoever is drawing into them, as a frame within which another one begins, goes on in the next ones: the name stays.
void GlTarget::Empty(Buffers& buffers) noexcept
{
    if (buffers.framebuffer == 0)
        return;
    glBindFramebuffer(GL_FRAMEBUFFER, buffers.framebuffer); // else it would keep what is deleted
    glDeleteRenderbuffers(1, &buffers.color);
    glDeleteRenderbuffers(1, &buffers.depth);
    buffers.color = buffers.depth = 0;
}

/// False when there is no room for them.
bool GlTarget::MakeBuffers(Buffers& buffers, const PixelSize& size, int samples)
{
    if (buffers.framebuffer == 0)
        glGenFramebuffers(1, &buffers.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, buffers.framebuffer);
    const auto formerBuffer = static_cast<GLuint>(GetValue(GL_RENDERBUFFER_BINDING));
    AddBuffer(buffers.color, GL_RGBA8, GL_COLOR_ATTACHMENT0, size, samples);
    AddBuffer(buffers.depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT, size, samples);
    glBindRenderbuffer(GL_RENDERBUFFER, formerBuffer);
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

bool GlTarget::TryResize(const PixelSize& size, int samples)
{
    if (MakeBuffers(m_drawn, size, samples) && (samples == 0 || MakeBuffers(m_plain, size, 0)))
        return true;
    Empty(m_drawn);
    Empty(m_plain);
    while (glGetError() != GL_NO_ERROR) // what was tried in vain is no mistake of the caller's
        continue;
    return false;
}

void GlTarget::Resize(const PixelSize& size, int samples)
{
    if (size == m_size && samples == m_wantedSamples)
        return;
    const GlTargetScope scope;
    Empty(m_drawn);
    Empty(m_plain);
    m_size = {};
    m_samples = 0;
    if (size.IsEmpty())
        return;

    const int largest = std::min(GetValue(GL_MAX_RENDERBUFFER_SIZE), GetValue(GL_MAX_VIEWPORT_DIMS));
    if (size.width > largest || size.height > largest)
        ThrowError(EFBIG, "The picture is larger than OpenGL can draw here");
    const std::vector<int> counts = ListSampleCounts(size, samples);
    const auto possible = std::ranges::find_if(counts, [this, &size](int count) { return TryResize(size, count); });
    if (possible == counts.end())
        ThrowError(ENOMEM, "There is no room for a picture of this size");
    m_size = size;
    m_wantedSamples = samples;
    m_samples = *possible;
    Clear();
}

/// All black and far.
void GlTarget::Clear()
{
    const NoScissorScope noScissor;
    Bind();
    glPushAttrib(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(~0U);
    glClearColor(0, 0, 0, 1);
    glClearDepth(1);
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glPopAttrib();
}

void GlTarget::Bind() const
{
    glBindFramebuffer(GL_FRAMEBUFFER, m_drawn.framebuffer);
}

/// @param parts as glBlitFramebuffer has them. Leaves the plain one bound for reading.
void GlTarget::CopyToPlain(std::uint32_t parts) const
{
    if (m_samples == 0)
    {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_drawn.framebuffer);
        return;
    }
    const NoScissorScope noScissor;
    const auto drawn = static_cast<GLuint>(GetValue(GL_DRAW_FRAMEBUFFER_BINDING));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_drawn.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_plain.framebuffer);
    glBlitFramebuffer(0, 0, m_size.width, m_size.height, 0, 0, m_size.width, m_size.height, parts, GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_plain.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, drawn);
}

void GlTarget::Resolve() const
{
    CopyToPlain(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_drawn.framebuffer);
}

void GlTarget::ReadRows(int lowest, std::span<std::uint32_t> pixels) const
{
    const int count = static_cast<int>(pixels.size()) / m_size.width;
    glReadPixels(0, lowest, m_size.width, count, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, pixels.data());
}

/// In parts, as a large picture needs much memory already; and with four bytes a pixel, as OpenGL has them: to have it
/// leave out the last takes far longer.
Image GlTarget::ReadPixels() const
{
    Image image{m_size, 3, {}};
    if (m_size.IsEmpty())
        return image;
    const GlTargetScope scope;
    const PlainPixelsScope plainPixels;
    CopyToPlain(GL_COLOR_BUFFER_BIT);
    image.pixels.resize(image.GetRowLength() * static_cast<std::size_t>(m_size.height));
    constexpr int MostAtOnce = 1 << 20;
    const int rowsAtOnce = std::clamp(MostAtOnce / m_size.width, 1, m_size.height);
    std::vector<std::uint32_t> part(static_cast<std::size_t>(rowsAtOnce) * static_cast<std::size_t>(m_size.width));
    for (int lowest = 0; lowest < m_size.height; lowest += rowsAtOnce)
    {
        const int count = std::min(rowsAtOnce, m_size.height - lowest);
        const auto read =
            std::span(part).first(static_cast<std::size_t>(count) * static_cast<std::size_t>(m_size.width));
        ReadRows(lowest, read);
        for (int row = 0; row < count; ++row)
            CopyRow(std::span(read).subspan(static_cast<std::size_t>(row) * static_cast<std::size_t>(m_size.width),
                                            static_cast<std::size_t>(m_size.width)),
                    image.pixels.data() +
                        static_cast<std::size_t>(m_size.height - 1 - lowest - row) * image.GetRowLength());
    }
    return image;
}

void GlTarget::ReadInto(std::vector<std::uint32_t>& pixels) const
{
    const GlTargetScope scope;
    const PlainPixelsScope plainPixels;
    CopyToPlain(GL_COLOR_BUFFER_BIT);
    pixels.resize(static_cast<std::size_t>(m_size.width) * static_cast<std::size_t>(m_size.height));
    ReadRows(0, pixels);
}

std::vector<float> GlTarget::ReadDepth(const PixelPoint& corner, const PixelSize& size) const
{
    if (size.IsEmpty())
        return {};
    std::vector<float> depths(static_cast<std::size_t>(size.width) * static_cast<std::size_t>(size.height), 1.0F);
    if (m_size.IsEmpty())
        return depths;
    const GlTargetScope scope;
    const PlainPixelsScope plainPixels;
    CopyToPlain(GL_DEPTH_BUFFER_BIT);
    glReadPixels(corner.x, corner.y, size.width, size.height, GL_DEPTH_COMPONENT, GL_FLOAT, depths.data());
    return depths;
}

} // namespace platform
