#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

struct xcb_connection_t;

namespace tests
{

/// Somebody in front of the screen that DISPLAY names, who looks at one window.
class ScreenUser
{
public:
    /// @param ignored another window that is there
    explicit ScreenUser(std::uint32_t ignored = 0);

    void WaitForWindow();
    void WaitForEmptyScreen();

    void Press(std::uint32_t keysym);

    /// @param what XCB_BUTTON_PRESS or XCB_BUTTON_RELEASE, of the first button
    void Mouse(std::uint8_t what, int x, int y);
    void CloseWindow();

    [[nodiscard]] int GetWidth() const;
    [[nodiscard]] int GetHeight() const;
    [[nodiscard]] std::string GetCaption() const;

private:
    [[nodiscard]] std::uint32_t FindWindow() const;
    [[nodiscard]] std::uint32_t GetAtom(const std::string& name) const;
    [[nodiscard]] std::uint8_t FindKey(std::uint32_t keysym) const;
    template <class Event>
    void Send(const Event& event);

    std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> m_connection;
    const std::uint32_t m_ignored;
    std::uint32_t m_window = 0;
};

} // namespace tests
