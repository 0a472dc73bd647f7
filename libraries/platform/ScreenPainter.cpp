/*
 * Puts pictures of 32-bit pixels into an X11 window, through shared memory where it can be had and
 * inside the requests otherwise. Paint decides for each picture by asking MakeShared, which also
 * waits until the server has finished with the picture before; so it has to run ahead of
 * PaintShared, which overwrites the same memory. Both ways turn the rows upside down and nothing
 * else, which is why FindColorVisual accepts only visuals whose pixels need no conversion.
 */
#include <platform/ScreenPainter.h>

#include <algorithm>
#include <utility>
#include <xcb/shm.h>

namespace platform
{
namespace
{

bool IsPlain(const xcb_visualtype_t& visual)
{
    return visual._class == XCB_VISUAL_CLASS_TRUE_COLOR && visual.red_mask == 0xFF0000 &&
           visual.green_mask == 0x00FF00 && visual.blue_mask == 0x0000FF;
}

// The depth tells how many bits of a pixel count, not how many it takes: 24 may come packed in
// three bytes or padded to four. Only the padded form matches an array of std::uint32_t.
bool HasWholeWords(const ScreenConnection& connection, std::uint8_t depth)
{
    for (auto format = xcb_setup_pixmap_formats_iterator(xcb_get_setup(connection.Get())); format.rem > 0;
         xcb_format_next(&format))
        if (format.data->depth == depth)
            return format.data->bits_per_pixel == 32;
    return false;
}

/// The lowest row comes first in OpenGL, the top one on the screen.
void CopyRows(int width, std::span<const std::uint32_t> from, std::span<std::uint32_t> to)
{
    // Takes rows from the end of one span and appends them to the other: with a width of 2, {1, 2,
    // 3, 4} becomes {3, 4, 1, 2}. The source has to be a whole number of rows, and the target at
    // least as long.
    const auto length = static_cast<std::size_t>(width);
    for (auto target = to.begin(); !from.empty(); target += width, from = from.first(from.size() - length))
        std::ranges::copy(from.last(length), target);
}

} // namespace

std::optional<ColorVisual> FindColorVisual(const ScreenConnection& connection)
{
    constexpr std::uint8_t Depth = 24; // more of them would let other windows shine through
    for (auto depth = xcb_screen_allowed_depths_iterator(&connection.GetScreen()); depth.rem > 0;
         xcb_depth_next(&depth))
    {
        if (depth.data->depth != Depth || !HasWholeWords(connection, Depth))
            continue;
        for (auto visual = xcb_depth_visuals_iterator(depth.data); visual.rem > 0; xcb_visualtype_next(&visual))
            if (IsPlain(*visual.data))
                return ColorVisual{visual.data->visual_id, Depth};
    }
    return std::nullopt;
}

ScreenPainter::ScreenPainter(const ScreenConnection& connection, std::uint32_t window, std::uint8_t depth)
    : m_connection(connection), m_window(window), m_depth(depth), m_pen(xcb_generate_id(connection.Get()))
{
    xcb_create_gc(connection.Get(), m_pen, window, 0, nullptr);
}

void ScreenPainter::Paint(const PixelSize& size, std::span<const std::uint32_t> pixels)
{
    // Send divides by the width, so an empty size must not get there.
    if (size.IsEmpty())
        return;
    if (MakeShared(pixels.size()))
        PaintShared(size, pixels);
    else
        Send(size, pixels);
    xcb_flush(m_connection.Get());
}

bool ScreenPainter::MakeShared(std::size_t count)
{
    // The server handles requests in their order, so this answer means that it has read the
    // picture sent just before. The exchange empties the cookie, as an answer can be fetched only
    // once.
    if (m_isRead)
        const Owned<xcb_get_input_focus_reply_t> reply(
            xcb_get_input_focus_reply(m_connection.Get(), *std::exchange(m_isRead, std::nullopt), nullptr));
    // The memory grows but never shrinks; a smaller picture uses its beginning. One failure turns
    // sharing off for the life of the painter.
    if (m_canShare && (!m_shared || m_shared->GetPixels().size() < count))
    {
        m_shared = SharedPixels::Make(m_connection, count);
        m_canShare = m_shared != nullptr;
    }
    return m_canShare;
}

void ScreenPainter::PaintShared(const PixelSize& size, std::span<const std::uint32_t> pixels)
{
    CopyRows(size.width, pixels, m_shared->GetPixels());
    const auto width = static_cast<std::uint16_t>(size.width);
    const auto height = static_cast<std::uint16_t>(size.height);
    // The total size given is that of the picture, not of the memory, so the server finds the rows
    // right even when the segment is longer.
    xcb_shm_put_image(m_connection.Get(),
                      m_window,
                      m_pen,
                      width,
                      height,
                      0,
                      0,
                      width,
                      height,
                      0,
                      0,
                      m_depth,
                      XCB_IMAGE_FORMAT_Z_PIXMAP,
                      0,
                      m_shared->GetSegment(),
                      0);
    // Nobody wants to know the focus. It is a small request with an answer, for MakeShared to wait
    // for.
    m_isRead = xcb_get_input_focus(m_connection.Get());
}

/// In as few requests as the server takes.
void ScreenPainter::Send(const PixelSize& size, std::span<const std::uint32_t> pixels)
{
    constexpr std::size_t Header = 8; // in words, as the limit is
    // A broken connection gives a limit of 0; without the lower bound the subtraction below would
    // wrap around.
    const std::size_t longest = std::max<std::size_t>(xcb_get_maximum_request_length(m_connection.Get()), Header);
    // With a limit of 65535 words and a width of 1000, 65 rows go at once, so 600 rows take ten
    // requests. At least one, or the loop would not advance.
    const int rowsAtOnce = std::max(1, static_cast<int>((longest - Header) / static_cast<std::size_t>(size.width)));
    for (int top = 0; top < size.height; top += rowsAtOnce)
    {
        const int rows = std::min(rowsAtOnce, size.height - top);
        const auto count = static_cast<std::size_t>(rows) * static_cast<std::size_t>(size.width);
        m_rows.resize(count);
        // The top of the window is at the end of the pixels, so each strip is cut off there while
        // its place moves down.
        CopyRows(size.width, pixels.last(count), m_rows);
        pixels = pixels.first(pixels.size() - count);
        xcb_put_image(m_connection.Get(),
                      XCB_IMAGE_FORMAT_Z_PIXMAP,
                      m_window,
                      m_pen,
                      static_cast<std::uint16_t>(size.width),
                      static_cast<std::uint16_t>(rows),
                      0,
                      static_cast<std::int16_t>(top),
                      0,
                      m_depth,
                      static_cast<std::uint32_t>(count * sizeof(std::uint32_t)),
                      reinterpret_cast<const std::uint8_t*>(m_rows.data()));
    }
}

} // namespace platform
