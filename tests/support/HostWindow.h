#pragma once

#include <cstdint>

struct xcb_connection_t;

namespace tests
{

/// A program that has a window on the screen that DISPLAY names, 30 pixels from its left and 20 from its top, and a
/// user with a mouse and a keyboard.
class HostWindow
{
public:
    explicit HostWindow(std::uint16_t width = 100, std::uint16_t height = 80);
    ~HostWindow();
    HostWindow(const HostWindow&) = delete;
    HostWindow& operator=(const HostWindow&) = delete;

    [[nodiscard]] std::uint32_t GetNumber() const { return m_window; }

    void Resize(std::uint32_t width, std::uint32_t height) const;
    void MoveUp(std::uint32_t distance) const;
    void CloseWindow() const;
    void TakeFocus() const;
    /// Keys that are held tell so once. Who waits until nothing comes any more would wait for ever where each picture
    /// takes longer than the pause between two repeats.
    void StopKeyRepeats() const;
    /// As a menu does while it is open.
    /// @returns false while the mouse belongs to another program
    [[nodiscard]] bool CaptureMouse() const;
    void ReleaseMouse() const;

    /// @param type XCB_KEY_PRESS and the like
    /// @param detail the number of the button, or that of the key
    void Do(std::uint8_t type, std::uint8_t detail, std::int16_t x = 0, std::int16_t y = 0) const;
    [[nodiscard]] std::uint8_t FindKey(std::uint32_t symbol) const;

    /// What the user sees in the window.
    [[nodiscard]] std::uint32_t GetColor(std::int16_t x, std::int16_t y) const;

    /// Waits for it.
    [[nodiscard]] bool HasHeardOf(std::uint8_t type) const;

private:
    void Wait() const;

    xcb_connection_t* const m_connection;
    const std::uint32_t m_window;
};

} // namespace tests
