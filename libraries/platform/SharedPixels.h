#pragma once

#include <platform/ScreenConnection.h>

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

/// For the sources of this folder only.
namespace platform
{

/// Memory that this process and the X11 server both see, so that pictures needn't travel.
class SharedPixels
{
public:
    /// Null when the server refuses, as one on another machine does.
    [[nodiscard]] static std::unique_ptr<SharedPixels> Make(const ScreenConnection& connection, std::size_t count);
    ~SharedPixels();
    SharedPixels(const SharedPixels&) = delete;
    SharedPixels& operator=(const SharedPixels&) = delete;

    [[nodiscard]] std::uint32_t GetSegment() const noexcept { return m_segment; } ///< as the server names it
    [[nodiscard]] std::span<std::uint32_t> GetPixels() const noexcept { return m_pixels; }

private:
    SharedPixels(const ScreenConnection& connection, std::span<std::uint32_t> pixels)
        : m_connection(connection), m_segment(xcb_generate_id(connection.Get())), m_pixels(pixels)
    {
    }

    const ScreenConnection& m_connection;
    const std::uint32_t m_segment;
    const std::span<std::uint32_t> m_pixels;
};

} // namespace platform
