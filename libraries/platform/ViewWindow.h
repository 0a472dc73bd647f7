#pragma once

#include <platform/InputSource.h>
#include <platform/PixelSize.h>
#include <platform/WindowEvent.h>
#include <platform/export.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

namespace platform
{

enum class CursorShape
{
    Arrow,
    Cross
};

/// A window on the X11 screen that DISPLAY names, for pictures and the user's input: one of its own, or one that fills
/// a window of the host. Keys and moves of the mouse reach the host's window afterwards.
///
/// It belongs to the thread that makes it, whose HandleMessages (platform/messages.h) calls the handler. All is
/// harmless when the screen or the host's window has gone, and the size is 0 then; but a thread that leaves SIGPIPE
/// open ends the process with its screen.
class ROVAN_API ViewWindow final : private InputSource
{
public:
    using Handler = std::function<void(const WindowEvent&)>;

    /// Fills the host's window, and follows its size.
    /// @returns null when there is no screen, or no such window on it
    [[nodiscard]] static std::unique_ptr<ViewWindow> OpenInside(std::uint32_t hostWindow);

    /// @returns null when there is no screen
    [[nodiscard]] static std::unique_ptr<ViewWindow> Open(const PixelSize& size, std::u16string_view caption);

    ViewWindow(const ViewWindow&) = delete;
    ViewWindow& operator=(const ViewWindow&) = delete;
    ~ViewWindow() override;

    /// The handler may destroy the window.
    void SetHandler(Handler handler);

    /// The number that X11 has for it.
    [[nodiscard]] std::uint32_t GetNumber() const noexcept;

    [[nodiscard]] PixelSize GetSize() const;
    void SetSize(const PixelSize& size); ///< for one of its own

    /// The place of its upper left corner on the screen. What a window manager puts around the window doesn't count.
    [[nodiscard]] PixelPoint GetPosition() const;
    /// Of the mouse in the window, also outside of it; nothing when it is on another screen.
    [[nodiscard]] std::optional<PixelPoint> GetCursorPosition() const;

    /// Until ReleaseMouse the window gets all that the mouse does, wherever it is, and the cursor has this shape.
    void CaptureMouse(CursorShape shape);
    void ReleaseMouse();

    /// Its shape while the mouse is in the window and not captured.
    void SetCursor(CursorShape shape);

    /// Keys reach the window from now on.
    void TakeFocus();
    /// The same, but only when they reach another part of the same window of the host, and until the user clicks there.
    void TakeFocusFromHost();
    /// Whether the user works here: keys reach this window or another part of the same one of the host, or no program
    /// in particular.
    [[nodiscard]] bool IsHostActive() const;

    /// @param key as in WindowEvent; 16, 17 and 18 for Shift, Ctrl and Alt
    [[nodiscard]] bool IsKeyDown(std::uint32_t key) const;
    /// As in WindowEvent, for what comes from elsewhere.
    [[nodiscard]] std::uint16_t GetHeldModifiers() const;
    /// The lowest of the keys 0 to 9 that are held.
    [[nodiscard]] std::optional<int> GetHeldDigit() const;

    /// The number that the user has set for his texts: 96 unless he has.
    [[nodiscard]] int GetPixelsPerInch() const;

    /// Shows a picture in the upper left corner.
    /// @param pixels 0xRRGGBB, the lowest row first
    void Show(const PixelSize& size, std::span<const std::uint32_t> pixels);

private:
    class State;

    explicit ViewWindow(std::shared_ptr<State> state);
    [[nodiscard]] static std::unique_ptr<ViewWindow> Open(std::uint32_t host, const PixelSize& size,
                                                          std::u16string_view caption);

    [[nodiscard]] bool HasInput(std::uint32_t kinds) override;
    void HandleInput() override;

    std::shared_ptr<State> m_state;
};

/// What a picture without a window is drawn for.
inline constexpr int DefaultPixelsPerInch = 96;

} // namespace platform
