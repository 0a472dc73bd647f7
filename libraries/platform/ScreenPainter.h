#pragma once

#include <platform/PixelSize.h>
#include <platform/ScreenConnection.h>

#include <cstdint>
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
    const ScreenConnection& m_connection;
    const std::uint32_t m_window;
    const std::uint8_t m_depth;
    const std::uint32_t m_pen;
    std::vector<std::uint32_t> m_rows; ///< the top one first, as the server wants them
};

} // namespace platform
