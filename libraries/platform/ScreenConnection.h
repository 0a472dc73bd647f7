#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <string>
#include <string_view>
#include <vector>
#include <xcb/xcb.h>

/// For the sources of this folder only.
namespace platform
{

/// What the X11 server answers.
struct FreeReply
{
    void operator()(void* reply) const noexcept { std::free(reply); }
};
template <class Reply>
using Owned = std::unique_ptr<Reply, FreeReply>;

/// The way to the X11 screen that DISPLAY names. Once that has gone, all answers are missing.
///
/// XCB is what Xlib itself stands on. Here a broken connection is a result; Xlib calls a handler of the whole process,
/// which belongs to the host and may well end it.
class ScreenConnection
{
public:
    /// Null when there is no screen.
    [[nodiscard]] static std::unique_ptr<ScreenConnection> Open();

    [[nodiscard]] xcb_connection_t* Get() const noexcept { return m_connection.get(); }
    [[nodiscard]] const xcb_screen_t& GetScreen() const noexcept { return m_screen; }

    [[nodiscard]] std::uint32_t GetAtom(std::string_view name) const;

    /// Of a window's property; empty when it has none, or none of this kind.
    [[nodiscard]] std::vector<std::uint32_t> GetNumbers(std::uint32_t window, std::string_view property) const;
    [[nodiscard]] std::string GetText(std::uint32_t window, std::string_view property) const;

private:
    using Connection = std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)>;

    ScreenConnection(Connection connection, const xcb_screen_t& screen) noexcept
        : m_connection(std::move(connection)), m_screen(screen)
    {
    }
    [[nodiscard]] static Connection Connect(int& screenNumber);
    [[nodiscard]] Owned<xcb_get_property_reply_t> GetProperty(std::uint32_t window, std::string_view property) const;

    Connection m_connection;
    const xcb_screen_t& m_screen;
};

} // namespace platform
