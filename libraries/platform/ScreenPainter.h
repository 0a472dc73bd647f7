#pragma once

#include <platform/PixelSize.h>
#include <platform/ScreenConnection.h>
#include <platform/SharedPixels.h>

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

/// For the sources of this folder only.
namespace platform
{

/// A way to have 24 bits of colour on a screen.
struct ColorVisual
{
    std::uint32_t visual;
    std::uint8_t depth;
};

/// Nothing when the screen has none whose pixels are 0xRRGGBB.
[[nodiscard]] std::optional<ColorVisual> FindColorVisual(const ScreenConnection& connection);

/// Puts pictures into a window.
class ScreenPainter
{
public:
    ScreenPainter(const ScreenConnection& connection, std::uint32_t window, std::uint8_t depth);

    /// @param pixels 0xRRGGBB, the lowest row first
    void Paint(const PixelSize& size, std::span<const std::uint32_t> pixels);

private:
    [[nodiscard]] bool MakeShared(std::size_t count);
    void PaintShared(const PixelSize& size, std::span<const std::uint32_t> pixels);
    void Send(const PixelSize& size, std::span<const std::uint32_t> pixels);

    const ScreenConnection& m_connection;
    const std::uint32_t m_window;
    const std::uint8_t m_depth;
    const std::uint32_t m_pen;
    std::unique_ptr<SharedPixels> m_shared;
    bool m_canShare = true;
    std::optional<xcb_get_input_focus_cookie_t> m_isRead; ///< answered once the server has read what is shared
    std::vector<std::uint32_t> m_rows;                    ///< on their way to a server that can't share
};

} // namespace platform
