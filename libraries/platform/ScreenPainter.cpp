#include <platform/ScreenPainter.h>

#include <algorithm>

namespace platform
{
namespace
{

bool IsPlain(const xcb_visualtype_t& visual)
{
    return visual._class == XCB_VISUAL_CLASS_TRUE_COLOR && visual.red_mask == 0xFF0000 &&
           visual.green_mask == 0x00FF00 && visual.blue_mask == 0x0000FF;
}

bool HasWholeWords(const ScreenConnection& connection, std::uint8_t depth)
{
    for (auto format = xcb_setup_pixmap_formats_iterator(xcb_get_setup(connection.Get())); format.rem > 0;
         xcb_format_next(&format))
        if (format.data->depth == depth)
            return format.data->bits_per_pixel == 32;
    return false;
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
    if (size.IsEmpty())
        return;
    const auto width = static_cast<std::size_t>(size.width);
    const std::size_t longestRequest = xcb_get_maximum_request_length(m_connection.Get()); // in words, like pixels
    constexpr std::size_t Header = 8;
    const std::size_t rowsAtOnce = std::max<std::size_t>(1, (std::max(longestRequest, Header) - Header) / width);
    const auto height = static_cast<std::size_t>(size.height);
    for (std::size_t top = 0; top < height; top += rowsAtOnce)
    {
        const std::size_t rows = std::min(rowsAtOnce, height - top);
        m_rows.resize(rows * width);
        for (std::size_t row = 0; row < rows; ++row)
            std::ranges::copy(pixels.subspan((height - 1 - top - row) * width, width),
                              m_rows.begin() + static_cast<std::ptrdiff_t>(row * width));
        xcb_put_image(m_connection.Get(),
                      XCB_IMAGE_FORMAT_Z_PIXMAP,
                      m_window,
                      m_pen,
                      static_cast<std::uint16_t>(width),
                      static_cast<std::uint16_t>(rows),
                      0,
                      static_cast<std::int16_t>(top),
                      0,
                      m_depth,
                      static_cast<std::uint32_t>(m_rows.size() * sizeof(std::uint32_t)),
                      reinterpret_cast<const std::uint8_t*>(m_rows.data()));
    }
    xcb_flush(m_connection.Get());
}

} // namespace platform
