#include <platform/ScreenConnection.h>

#include <mutex>

namespace platform
{

/// From one thread at a time: the library that looks up the user's right to the screen keeps its path in one place.
ScreenConnection::Connection ScreenConnection::Connect(int& screenNumber)
{
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    return {xcb_connect(nullptr, &screenNumber), &xcb_disconnect};
}

std::unique_ptr<ScreenConnection> ScreenConnection::Open()
{
    const char* const name = std::getenv("DISPLAY");
    if (name == nullptr || *name == '\0')
        return nullptr;
    int number = 0;
    Connection connection = Connect(number);
    if (xcb_connection_has_error(connection.get()) != 0)
        return nullptr;
    auto screen = xcb_setup_roots_iterator(xcb_get_setup(connection.get()));
    for (; number > 0 && screen.rem > 1; --number)
        xcb_screen_next(&screen);
    return std::unique_ptr<ScreenConnection>(new ScreenConnection(std::move(connection), *screen.data));
}

std::uint32_t ScreenConnection::GetAtom(std::string_view name) const
{
    const auto request = xcb_intern_atom(Get(), 0, static_cast<std::uint16_t>(name.size()), name.data());
    const Owned<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(Get(), request, nullptr));
    return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

Owned<xcb_get_property_reply_t> ScreenConnection::GetProperty(std::uint32_t window, std::string_view property) const
{
    constexpr std::uint32_t Most = 100000; // of four bytes each
    const auto request = xcb_get_property(Get(), 0, window, GetAtom(property), XCB_GET_PROPERTY_TYPE_ANY, 0, Most);
    return Owned<xcb_get_property_reply_t>(xcb_get_property_reply(Get(), request, nullptr));
}

std::vector<std::uint32_t> ScreenConnection::GetNumbers(std::uint32_t window, std::string_view property) const
{
    const auto reply = GetProperty(window, property);
    if (!reply || reply->format != 32)
        return {};
    const auto* const first = static_cast<const std::uint32_t*>(xcb_get_property_value(reply.get()));
    return {first, first + reply->value_len};
}

std::string ScreenConnection::GetText(std::uint32_t window, std::string_view property) const
{
    const auto reply = GetProperty(window, property);
    if (!reply || reply->format != 8)
        return {};
    return {static_cast<const char*>(xcb_get_property_value(reply.get())), reply->value_len};
}

} // namespace platform
