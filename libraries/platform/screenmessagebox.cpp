#include <platform/screenmessagebox.h>

#include <platform/Completion.h>
#include <platform/messagebox.h>
#include <platform/text.h>

#include <X11/keysym.h>
#include <algorithm>
#include <array>
#include <csignal>
#include <cstdlib>
#include <exception>
#include <memory>
#include <mutex>
#include <thread>
#include <xcb/xcb.h>

// XCB is what Xlib itself stands on. Here a broken connection is a result; Xlib calls a handler of the whole process,
// which belongs to the host and may well end it.
namespace platform
{
namespace
{

struct Free
{
    void operator()(void* reply) const noexcept { std::free(reply); }
};
template <class Reply>
using Owned = std::unique_ptr<Reply, Free>;

constexpr int LongestLine = 90; ///< in characters; the server takes up to 255 at once

using Connection = std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)>;

/// From one thread at a time: the library that looks up the user's right to the screen keeps its path in one place.
Connection Connect(int& screenNumber)
{
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    return {xcb_connect(nullptr, &screenNumber), &xcb_disconnect};
}

struct Button
{
    std::u16string_view label;
    int answer;
    xcb_rectangle_t area{};
};

std::vector<Button> GetButtons(std::uint32_t type)
{
    const Button ok{u"OK", AnswerOk};
    const Button cancel{u"Cancel", AnswerCancel};
    const Button retry{u"Retry", AnswerRetry};
    const Button yes{u"Yes", AnswerYes};
    const Button no{u"No", AnswerNo};
    switch (type & ButtonMask)
    {
    case ButtonsOk:
        return {ok};
    case ButtonsOkCancel:
        return {ok, cancel};
    case ButtonsAbortRetryIgnore:
        return {{u"Abort", AnswerAbort}, retry, {u"Ignore", AnswerIgnore}};
    case ButtonsYesNoCancel:
        return {yes, no, cancel};
    case ButtonsYesNo:
        return {yes, no};
    case ButtonsRetryCancel:
        return {retry, cancel};
    case ButtonsCancelTryContinue:
        return {cancel, {u"Try Again", AnswerTryAgain}, {u"Continue", AnswerContinue}};
    default:
        return {};
    }
}

/// All characters have the same width.
struct Font
{
    xcb_font_t id;
    int width;
    int height;
    int ascent;
};

std::optional<Font> OpenFont(xcb_connection_t* connection)
{
    // Each server has the last one, but that knows no more than the letters of Western Europe.
    for (const std::string_view name : {"-misc-fixed-medium-r-normal--18-*-*-*-c-*-iso10646-1",
                                        "-*-fixed-medium-r-normal--*-*-*-*-c-*-iso10646-1", "fixed"})
    {
        const xcb_font_t id = xcb_generate_id(connection);
        xcb_open_font(connection, id, static_cast<std::uint16_t>(name.size()), name.data());
        const auto request = xcb_query_font(connection, id);
        const Owned<xcb_query_font_reply_t> font(xcb_query_font_reply(connection, request, nullptr));
        if (font && font->max_bounds.character_width > 0)
            return Font{id, font->max_bounds.character_width, font->font_ascent + font->font_descent,
                        font->font_ascent};
    }
    return std::nullopt;
}

xcb_rectangle_t MakeArea(int x, int y, int width, int height)
{
    return {static_cast<std::int16_t>(x), static_cast<std::int16_t>(y), static_cast<std::uint16_t>(width),
            static_cast<std::uint16_t>(height)};
}

bool Contains(const xcb_rectangle_t& area, int x, int y)
{
    return x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height;
}

class Box
{
public:
    Box(xcb_connection_t* connection, const xcb_screen_t& screen, const Font& font, std::uint32_t type)
        : m_connection(connection),
          m_screen(screen),
          m_font(font),
          m_buttons(GetButtons(type)),
          m_refusal(GetRefusingAnswer(type & ButtonMask))
    {
        const std::size_t preferred = (type >> 8) & 0xF;
        m_focus = preferred < m_buttons.size() ? preferred : 0;
    }

    void Show(std::u16string_view text, std::u16string_view caption);
    std::optional<int> WaitForAnswer();

private:
    [[nodiscard]] int GetMargin() const { return m_font.height; }
    xcb_rectangle_t Arrange(std::u16string_view text);
    void Describe(const xcb_rectangle_t& area, std::u16string_view caption);
    [[nodiscard]] xcb_atom_t GetAtom(std::string_view name);

    void Draw();
    void DrawLine(std::u16string_view line, int x, int top);
    std::optional<int> Handle(const xcb_generic_event_t& event);
    std::optional<int> HandleKey(const xcb_key_press_event_t& event);
    [[nodiscard]] const Button* FindButton(const xcb_button_press_event_t& event) const;
    void Press(const Button* button);
    void MoveFocus(std::size_t steps);

    xcb_connection_t* const m_connection;
    const xcb_screen_t& m_screen;
    const Font m_font;
    std::vector<std::u16string> m_lines;
    std::vector<Button> m_buttons;
    const int m_refusal;
    std::size_t m_focus = 0;
    const Button* m_pressed = nullptr; ///< what a release of the mouse answers, unless it happens elsewhere
    xcb_window_t m_window = 0;
    xcb_gcontext_t m_pen = 0;
    xcb_atom_t m_closeRequest = 0;
};

/// Lays out lines and buttons, and gives back the place of the window: the middle of the screen.
xcb_rectangle_t Box::Arrange(std::u16string_view text)
{
    const int buttonWidth = 12 * m_font.width;
    const int buttonHeight = 2 * m_font.height;
    const int buttonsWidth = static_cast<int>(m_buttons.size()) * (buttonWidth + m_font.width) - m_font.width;

    // The buttons stay on the screen however much there is to say.
    const int mostColumns = std::clamp(m_screen.width_in_pixels / m_font.width - 10, 20, LongestLine);
    const int mostLines = std::max(1, m_screen.height_in_pixels * 3 / 4 / m_font.height - 5);
    m_lines = WrapText(text, static_cast<std::size_t>(mostColumns));
    if (m_lines.size() > static_cast<std::size_t>(mostLines))
    {
        m_lines.resize(static_cast<std::size_t>(mostLines));
        m_lines.back() = u"...";
    }
    const auto longest = std::ranges::max_element(m_lines, {}, &std::u16string::size);
    const int textWidth = static_cast<int>(longest->size()) * m_font.width;
    const int textHeight = static_cast<int>(m_lines.size()) * m_font.height;

    const int width = std::max(textWidth, buttonsWidth) + 2 * GetMargin();
    const int height = textHeight + buttonHeight + 3 * GetMargin();
    int x = (width - buttonsWidth) / 2;
    for (Button& button : m_buttons)
    {
        button.area = MakeArea(x, textHeight + 2 * GetMargin(), buttonWidth, buttonHeight);
        x += buttonWidth + m_font.width;
    }
    return MakeArea((m_screen.width_in_pixels - width) / 2, (m_screen.height_in_pixels - height) / 2, width, height);
}

void Box::Show(std::u16string_view text, std::u16string_view caption)
{
    const xcb_rectangle_t area = Arrange(text);
    m_window = xcb_generate_id(m_connection);
    const std::uint32_t look[] = {m_screen.white_pixel,
                                  XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_BUTTON_PRESS |
                                      XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_STRUCTURE_NOTIFY};
    xcb_create_window(m_connection, XCB_COPY_FROM_PARENT, m_window, m_screen.root, area.x, area.y, area.width,
                      area.height, 1, XCB_WINDOW_CLASS_INPUT_OUTPUT, m_screen.root_visual,
                      XCB_CW_BACK_PIXEL | XCB_CW_EVENT_MASK, look);
    m_pen = xcb_generate_id(m_connection);
    const std::uint32_t ink[] = {m_screen.black_pixel, m_screen.white_pixel, m_font.id};
    xcb_create_gc(m_connection, m_pen, m_window, XCB_GC_FOREGROUND | XCB_GC_BACKGROUND | XCB_GC_FONT, ink);
    Describe(area, caption);
    xcb_map_window(m_connection, m_window);
    xcb_flush(m_connection);
}

/// Tells the window manager what this is.
void Box::Describe(const xcb_rectangle_t& area, std::u16string_view caption)
{
    const auto set =
        [this](xcb_atom_t property, xcb_atom_t type, std::uint8_t bits, std::size_t count, const void* values)
    {
        xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, m_window, property, type, bits,
                            static_cast<std::uint32_t>(count), values);
    };
    const std::string name = EncodeUtf8(caption);
    const xcb_atom_t utf8 = GetAtom("UTF8_STRING");
    set(XCB_ATOM_WM_NAME, utf8, 8, name.size(), name.data());
    set(GetAtom("_NET_WM_NAME"), utf8, 8, name.size(), name.data());

    const xcb_atom_t dialog = GetAtom("_NET_WM_WINDOW_TYPE_DIALOG");
    set(GetAtom("_NET_WM_WINDOW_TYPE"), XCB_ATOM_ATOM, 32, 1, &dialog);
    m_closeRequest = GetAtom("WM_DELETE_WINDOW");
    set(GetAtom("WM_PROTOCOLS"), XCB_ATOM_ATOM, 32, 1, &m_closeRequest);

    // No position among them: it knows better where the user looks.
    constexpr std::uint32_t SmallestAndLargestSize = 16 | 32;
    const std::uint32_t hints[18] = {
        SmallestAndLargestSize, 0, 0, 0, 0, area.width, area.height, area.width, area.height};
    set(XCB_ATOM_WM_NORMAL_HINTS, XCB_ATOM_WM_SIZE_HINTS, 32, std::size(hints), hints);
}

xcb_atom_t Box::GetAtom(std::string_view name)
{
    const auto request = xcb_intern_atom(m_connection, 0, static_cast<std::uint16_t>(name.size()), name.data());
    const Owned<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(m_connection, request, nullptr));
    return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

std::optional<int> Box::WaitForAnswer()
{
    while (const Owned<xcb_generic_event_t> event{xcb_wait_for_event(m_connection)})
    {
        if (event->response_type == XCB_DESTROY_NOTIFY)
            break;
        if (const auto answer = Handle(*event))
            return answer;
    }
    return std::nullopt;
}

std::optional<int> Box::Handle(const xcb_generic_event_t& event)
{
    constexpr int SentByAnotherProgram = 0x80;
    switch (event.response_type & ~SentByAnotherProgram)
    {
    case XCB_EXPOSE:
        Draw();
        return std::nullopt;
    case XCB_KEY_PRESS:
        return HandleKey(reinterpret_cast<const xcb_key_press_event_t&>(event));
    case XCB_BUTTON_PRESS:
        Press(FindButton(reinterpret_cast<const xcb_button_press_event_t&>(event)));
        return std::nullopt;
    case XCB_BUTTON_RELEASE:
    {
        const Button* const button = FindButton(reinterpret_cast<const xcb_button_release_event_t&>(event));
        return button != nullptr && button == m_pressed ? std::optional(button->answer) : std::nullopt;
    }
    case XCB_CLIENT_MESSAGE:
        if (reinterpret_cast<const xcb_client_message_event_t&>(event).data.data32[0] == m_closeRequest)
            return m_refusal;
        return std::nullopt;
    default:
        return std::nullopt;
    }
}

std::optional<int> Box::HandleKey(const xcb_key_press_event_t& event)
{
    const auto request = xcb_get_keyboard_mapping(m_connection, event.detail, 1);
    const Owned<xcb_get_keyboard_mapping_reply_t> key(xcb_get_keyboard_mapping_reply(m_connection, request, nullptr));
    if (!key || key->keysyms_per_keycode == 0)
        return std::nullopt;
    const bool shift = (event.state & XCB_MOD_MASK_SHIFT) != 0;
    switch (*xcb_get_keyboard_mapping_keysyms(key.get()))
    {
    case XK_Return:
    case XK_KP_Enter:
    case XK_space:
        return m_buttons[m_focus].answer;
    case XK_Escape:
        return m_refusal;
    case XK_Tab:
        MoveFocus(shift ? m_buttons.size() - 1 : 1);
        break;
    case XK_Right:
    case XK_Down:
        MoveFocus(1);
        break;
    case XK_Left:
    case XK_Up:
        MoveFocus(m_buttons.size() - 1);
        break;
    default:
        break;
    }
    return std::nullopt;
}

const Button* Box::FindButton(const xcb_button_press_event_t& event) const
{
    const auto button = std::ranges::find_if(m_buttons, [&event](const Button& candidate)
                                             { return Contains(candidate.area, event.event_x, event.event_y); });
    return event.detail == XCB_BUTTON_INDEX_1 && button != m_buttons.end() ? &*button : nullptr;
}

void Box::Press(const Button* button)
{
    m_pressed = button;
    if (button == nullptr)
        return;
    m_focus = static_cast<std::size_t>(button - m_buttons.data());
    Draw();
}

void Box::MoveFocus(std::size_t steps)
{
    m_focus = (m_focus + steps) % m_buttons.size();
    Draw();
}

void Box::Draw()
{
    xcb_clear_area(m_connection, 0, m_window, 0, 0, 0, 0);
    int top = GetMargin();
    for (const std::u16string& line : m_lines)
    {
        DrawLine(line, GetMargin(), top);
        top += m_font.height;
    }
    for (const Button& button : m_buttons)
    {
        const auto& area = button.area;
        const int labelWidth = static_cast<int>(button.label.size()) * m_font.width;
        DrawLine(button.label, area.x + (area.width - labelWidth) / 2, area.y + m_font.height / 2);
        xcb_poly_rectangle(m_connection, m_window, m_pen, 1, &area);
    }
    const auto& focused = m_buttons[m_focus].area;
    for (int inset = 1; inset <= 2; ++inset)
    {
        const auto frame =
            MakeArea(focused.x + inset, focused.y + inset, focused.width - 2 * inset, focused.height - 2 * inset);
        xcb_poly_rectangle(m_connection, m_window, m_pen, 1, &frame);
    }
    xcb_flush(m_connection);
}

void Box::DrawLine(std::u16string_view line, int x, int top)
{
    std::array<xcb_char2b_t, LongestLine> characters;
    std::ranges::transform(
        line, characters.begin(), [](char16_t unit)
        { return xcb_char2b_t{static_cast<std::uint8_t>(unit >> 8), static_cast<std::uint8_t>(unit & 0xFF)}; });
    xcb_image_text_16(m_connection, static_cast<std::uint8_t>(line.size()), m_window, m_pen,
                      static_cast<std::int16_t>(x), static_cast<std::int16_t>(top + m_font.ascent), characters.data());
}

std::optional<int> ShowAndWait(std::u16string_view text, std::u16string_view caption, std::uint32_t type)
{
    int number = 0;
    const Connection connection = Connect(number);
    if (xcb_connection_has_error(connection.get()) != 0 || GetButtons(type).empty())
        return std::nullopt;
    auto screen = xcb_setup_roots_iterator(xcb_get_setup(connection.get()));
    for (; number > 0 && screen.rem > 1; --number)
        xcb_screen_next(&screen);
    const auto font = OpenFont(connection.get());
    if (!font)
        return std::nullopt;
    Box box(connection.get(), *screen.data, *font, type);
    box.Show(text, caption);
    return box.WaitForAnswer();
}

/// To draw on a screen that has just gone would else end the process.
void IgnoreBrokenPipes() noexcept
{
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

} // namespace

std::optional<int> AskOnScreen(std::u16string_view text, std::u16string_view caption, std::uint32_t type)
{
    const char* const screen = std::getenv("DISPLAY");
    if (screen == nullptr || *screen == '\0')
        return std::nullopt;

    // Another thread serves the box, so that this one can handle what others send, and keeps its signals.
    std::optional<int> answer;
    Completion answered;
    const std::jthread server(
        [&]() noexcept
        {
            IgnoreBrokenPipes();
            try
            {
                answer = ShowAndWait(text, caption, type);
            }
            catch (const std::exception&)
            {
                answer = std::nullopt; // no memory is left to show it
            }
            answered.Signal();
        });
    answered.Wait();
    return answer;
}

std::vector<std::u16string> WrapText(std::u16string_view text, std::size_t width)
{
    std::vector<std::u16string> lines;
    for (;;)
    {
        const std::size_t end = std::min(text.find(u'\n'), text.size());
        std::u16string_view line = text.substr(0, end);
        if (line.ends_with(u'\r'))
            line.remove_suffix(1);
        while (line.size() > width)
        {
            const std::size_t blank = line.rfind(u' ', width);
            const bool atBlank = blank != line.npos && blank > 0;
            lines.emplace_back(line.substr(0, atBlank ? blank : width));
            line.remove_prefix(atBlank ? blank + 1 : width);
        }
        lines.emplace_back(line);
        if (end == text.size())
            return lines;
        text.remove_prefix(end + 1);
    }
}

} // namespace platform
