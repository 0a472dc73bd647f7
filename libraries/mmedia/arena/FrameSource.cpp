/*
 * Holds the last frame of a view in a buffer whose format is fixed on construction. ReadFrame
 * fills it in the thread that has the OpenGL context, while GrabFrame copies it out in another.
 * Errors go the opposite way, from OnCaptureError to TakeError. One mutex guards both the pixels
 * and the error; the format is never changed and is read without it.
 */
#include <mmedia/arena/FrameSource.h>

#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace mmedia
{
namespace
{

using Format = FrameSource::Format;

Format GetFormatOf(const ViewportRectangle& view, std::int32_t bytesPerPixel)
{
    // A view of 1023 by 770 gives 1020 by 768. With such a width, rows of 3-byte pixels also fill
    // whole groups of 4 bytes, so OpenGL's default row alignment adds no padding.
    return {view.width - view.width % 4, view.height - view.height % 4, bytesPerPixel};
}

std::size_t CountBytes(const Format& format)
{
    return static_cast<std::size_t>(format.width) * static_cast<std::size_t>(format.height) *
           static_cast<std::size_t>(format.bytesPerPixel);
}

void ReadPixels(const ViewportRectangle& view, const Format& format, std::byte* pixels)
{
    // An error left by an earlier call would otherwise be taken for one of this read.
    ForgetGLErrors();
    glReadPixels(view.x,
                 view.y,
                 format.width,
                 format.height,
                 format.bytesPerPixel == 3 ? GL_BGR : GL_BGRA,
                 GL_UNSIGNED_BYTE,
                 pixels);
    CheckGLError();
}

/// Where a pixel of the frame lies in the picture: between two of its pixels, and how far from the first.
struct Place
{
    std::int32_t first = 0;
    std::int32_t second = 0;
    float share = 0;

    Place(std::int32_t index, float scale, std::int32_t count)
    {
        // Compares the middles of pixels, hence the halves. At scale 2, index 3 lies at 3.5 / 2 -
        // 0.5 = 1.25, a quarter of the way from pixel 1 to pixel 2. Clamping lets the outermost
        // pixels repeat at the rim.
        const float exact =
            std::clamp((static_cast<float>(index) + 0.5F) / scale - 0.5F, 0.0F, static_cast<float>(count - 1));
        first = static_cast<std::int32_t>(exact);
        second = std::min(first + 1, count - 1);
        share = exact - static_cast<float>(first);
    }
};

/// As large as the frame allows, in its middle.
void FitInto(const Format& frameFormat, std::vector<std::byte>& frame, const Format& format,
             const std::vector<std::byte>& picture)
{
    // The smaller ratio keeps the proportions: 400 by 400 in a frame of 800 by 600 is scaled by
    // 1.5 to 600 by 600, with 100 columns free on either side.
    const float scale = std::min(static_cast<float>(frameFormat.width) / static_cast<float>(format.width),
                                 static_cast<float>(frameFormat.height) / static_cast<float>(format.height));
    const auto width = std::min(frameFormat.width, static_cast<std::int32_t>(static_cast<float>(format.width) * scale));
    const auto height =
        std::min(frameFormat.height, static_cast<std::int32_t>(static_cast<float>(format.height) * scale));
    const std::int32_t left = (frameFormat.width - width) / 2;
    const std::int32_t bottom = (frameFormat.height - height) / 2;

    // Clears the borders, where the frame before would stay visible.
    std::ranges::fill(frame, std::byte{0});
    for (std::int32_t y = 0; y < height; ++y)
    {
        const Place row(y, scale, format.height);
        for (std::int32_t x = 0; x < width; ++x)
        {
            const Place column(x, scale, format.width);
            for (std::int32_t channel = 0; channel < format.bytesPerPixel; ++channel)
            {
                const auto get = [&](std::int32_t atY, std::int32_t atX)
                {
                    return static_cast<float>(
                        picture[static_cast<std::size_t>((atY * format.width + atX) * format.bytesPerPixel + channel)]);
                };
                const float lower =
                    std::lerp(get(row.first, column.first), get(row.first, column.second), column.share);
                const float upper =
                    std::lerp(get(row.second, column.first), get(row.second, column.second), column.share);
                frame[static_cast<std::size_t>(((bottom + y) * frameFormat.width + left + x) * format.bytesPerPixel +
                                               channel)] =
                    static_cast<std::byte>(std::lerp(lower, upper, row.share) + 0.5F);
            }
        }
    }
}

} // namespace

// The buffer is sized from m_format, which must therefore stay declared before m_frame.
FrameSource::FrameSource(const ViewportRectangle& size, std::int32_t bytesPerPixel)
    : m_format(GetFormatOf(size, bytesPerPixel)), m_frame(CountBytes(m_format))
{
}

void FrameSource::GrabFrame(std::span<std::byte> frame) const
{
    const std::scoped_lock lock(m_mutex);
    // A longer target keeps its old bytes beyond the end of the frame.
    std::copy_n(m_frame.begin(), std::min(frame.size(), m_frame.size()), frame.begin());
}

void FrameSource::OnCaptureError(const misc::vxException& error)
{
    const std::scoped_lock lock(m_mutex);
    // Keeps a copy, as the caller's exception may be gone when the view asks. A later error
    // replaces one not yet taken.
    m_error = error.GetCopy();
}

misc::vxAutoPointer<misc::vxException> FrameSource::TakeError()
{
    const std::scoped_lock lock(m_mutex);
    return std::exchange(m_error, nullptr);
}

void FrameSource::ReadFrame(const ViewportRectangle& view)
{
    const Format format = GetFormatOf(view, m_format.bytesPerPixel);
    if (format.width == m_format.width && format.height == m_format.height)
    {
        // Reads straight into the frame, so the lock has to last until all pixels are there, or a
        // half-read frame could be grabbed.
        const std::scoped_lock lock(m_mutex);
        ReadPixels(view, format, m_frame.data());
        return;
    }
    // A view less than 4 pixels wide or high has nothing to scale; the last frame stays.
    if (format.width == 0 || format.height == 0)
        return;
    // Reading into a buffer of its own keeps the other thread waiting only while the picture is
    // fitted.
    std::vector<std::byte> picture(CountBytes(format));
    ReadPixels(view, format, picture.data());
    const std::scoped_lock lock(m_mutex);
    FitInto(m_format, m_frame, format, picture);
}

} // namespace mmedia
