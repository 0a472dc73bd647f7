#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

namespace platform
{

class ScreenConnection;

/// A plain window of text and frames on the X11 screen that DISPLAY names, for questions that can't wait for anything
/// better to ask them with. It stands over the main window of this process, the oldest that can be seen, and belongs to
/// it; without one it stands in the middle of the screen.
///
/// That the screen goes away is a result here, unless the thread leaves SIGPIPE open, which then ends the process.
class ScreenWindow
{
public:
    struct Area
    {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;

        [[nodiscard]] bool Contains(int otherX, int otherY) const noexcept
        {
            return otherX >= x && otherX < x + width && otherY >= y && otherY < y + height;
        }
    };

    enum class Key
    {
        Other,
        Enter,
        Space,
        Escape,
        Tab,
        Left,
        Right,
        Up,
        Down
    };

    struct Event
    {
        enum class Kind
        {
            Other,
            Paint,
            Key,
            Press,   ///< of the first button of the mouse
            Release, ///< of the same
            Scroll,
            Close ///< somebody asks for it; the window is still there
        };

        Kind kind = Kind::Other;
        Key key = Key::Other;
        bool shift = false;
        int x = 0;
        int y = 0;
        int lines = 0; ///< to scroll: down when positive
    };

    /// Null when there is no screen.
    [[nodiscard]] static std::unique_ptr<ScreenWindow> Open();
    ScreenWindow(const ScreenWindow&) = delete;
    ScreenWindow& operator=(const ScreenWindow&) = delete;
    ~ScreenWindow();

    /// All characters have the same width.
    [[nodiscard]] int GetCharacterWidth() const noexcept { return m_font.width; }
    [[nodiscard]] int GetLineHeight() const noexcept { return m_font.height; }
    [[nodiscard]] int GetScreenWidth() const noexcept;
    [[nodiscard]] int GetScreenHeight() const noexcept;

    struct MainWindow
    {
        std::uint32_t window = 0; ///< 0 when there is none
        Area area;                ///< the screen when there is none
    };
    [[nodiscard]] MainWindow FindMainWindow();

    void Show(int width, int height, std::u16string_view caption);

    /// Nothing when the screen or the window has gone.
    [[nodiscard]] std::optional<Event> WaitForEvent();

    /// One that has come by now, if any.
    [[nodiscard]] std::optional<Event> TakeEvent();

    void Clear();
    void DrawLine(std::u16string_view line, int x, int top); ///< up to 255 characters of it
    void DrawFrame(const Area& area);
    void Fill(const Area& area);
    void DrawButton(const Area& area, std::u16string_view label, bool hasFocus);
    void Flush(); ///< shows what has been drawn

private:
    struct Font
    {
        std::uint32_t id;
        int width;
        int height;
        int ascent;
    };

    ScreenWindow(std::unique_ptr<ScreenConnection> connection, const Font& font) noexcept;
    [[nodiscard]] static std::optional<Font> OpenFont(const ScreenConnection& connection);

    [[nodiscard]] std::vector<std::uint32_t> ListWindows();
    [[nodiscard]] std::optional<Area> FindVisibleArea(std::uint32_t window);

    void Describe(int width, int height, std::u16string_view caption, std::uint32_t owner);
    [[nodiscard]] std::optional<Event> Read(const void* event); ///< null for none
    [[nodiscard]] Key FindKey(std::uint8_t code);

    std::unique_ptr<ScreenConnection> m_connection;
    Font m_font;
    std::uint32_t m_window = 0;
    std::uint32_t m_pen = 0;
    std::uint32_t m_closeRequest = 0;
};

} // namespace platform
