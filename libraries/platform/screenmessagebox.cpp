#include <platform/screenmessagebox.h>

#include <platform/Completion.h>
#include <platform/ScreenWindow.h>
#include <platform/messagebox.h>

#include <algorithm>
#include <csignal>
#include <exception>
#include <thread>

namespace platform
{
namespace
{

constexpr int LongestLine = 90; ///< in characters

struct Button
{
    std::u16string_view label;
    int answer;
    ScreenWindow::Area area{};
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

class Box
{
public:
    Box(ScreenWindow& window, std::uint32_t type)
        : m_window(window), m_buttons(GetButtons(type)), m_refusal(GetRefusingAnswer(type & ButtonMask))
    {
        const std::size_t preferred = (type >> 8) & 0xF;
        m_focus = preferred < m_buttons.size() ? preferred : 0;
    }

    void Show(std::u16string_view text, std::u16string_view caption);
    std::optional<int> WaitForAnswer();

private:
    using Event = ScreenWindow::Event;

    [[nodiscard]] int GetMargin() const { return m_window.GetLineHeight(); }
    void WrapToScreen(std::u16string_view text);

    void Draw();
    std::optional<int> Handle(const Event& event);
    std::optional<int> HandleKey(const Event& event);
    [[nodiscard]] const Button* FindButton(const Event& event) const;
    void Press(const Button* button);
    void MoveFocus(std::size_t steps);

    ScreenWindow& m_window;
    std::vector<std::u16string> m_lines;
    std::vector<Button> m_buttons;
    const int m_refusal;
    std::size_t m_focus = 0;
    const Button* m_pressed = nullptr; ///< what a release of the mouse answers, unless it happens elsewhere
};

/// The buttons stay on the screen however much there is to say.
void Box::WrapToScreen(std::u16string_view text)
{
    const int mostColumns = std::clamp(m_window.GetScreenWidth() / m_window.GetCharacterWidth() - 10, 20, LongestLine);
    const int mostLines = std::max(1, m_window.GetScreenHeight() * 3 / 4 / m_window.GetLineHeight() - 5);
    m_lines = WrapText(text, static_cast<std::size_t>(mostColumns));
    if (m_lines.size() > static_cast<std::size_t>(mostLines))
    {
        m_lines.resize(static_cast<std::size_t>(mostLines));
        m_lines.back() = u"...";
    }
}

void Box::Show(std::u16string_view text, std::u16string_view caption)
{
    const int gap = m_window.GetCharacterWidth();
    const int buttonWidth = 12 * gap;
    const int buttonHeight = 2 * m_window.GetLineHeight();
    const int buttonsWidth = static_cast<int>(m_buttons.size()) * (buttonWidth + gap) - gap;

    WrapToScreen(text);
    const auto longest = std::ranges::max_element(m_lines, {}, &std::u16string::size);
    const int textWidth = static_cast<int>(longest->size()) * m_window.GetCharacterWidth();
    const int textHeight = static_cast<int>(m_lines.size()) * m_window.GetLineHeight();

    const int width = std::max(textWidth, buttonsWidth) + 2 * GetMargin();
    int x = (width - buttonsWidth) / 2;
    for (Button& button : m_buttons)
    {
        button.area = {x, textHeight + 2 * GetMargin(), buttonWidth, buttonHeight};
        x += buttonWidth + gap;
    }
    m_window.Show(width, textHeight + buttonHeight + 3 * GetMargin(), caption);
}

std::optional<int> Box::WaitForAnswer()
{
    while (const auto event = m_window.WaitForEvent())
    {
        if (const auto answer = Handle(*event))
            return answer;
    }
    return std::nullopt;
}

std::optional<int> Box::Handle(const Event& event)
{
    switch (event.kind)
    {
    case Event::Kind::Paint:
        Draw();
        return std::nullopt;
    case Event::Kind::Key:
        return HandleKey(event);
    case Event::Kind::Press:
        Press(FindButton(event));
        return std::nullopt;
    case Event::Kind::Release:
    {
        const Button* const button = FindButton(event);
        return button != nullptr && button == m_pressed ? std::optional(button->answer) : std::nullopt;
    }
    case Event::Kind::Close:
        return m_refusal;
    default:
        return std::nullopt;
    }
}

std::optional<int> Box::HandleKey(const Event& event)
{
    using Key = ScreenWindow::Key;
    switch (event.key)
    {
    case Key::Enter:
    case Key::Space:
        return m_buttons[m_focus].answer;
    case Key::Escape:
        return m_refusal;
    case Key::Tab:
        MoveFocus(event.shift ? m_buttons.size() - 1 : 1);
        break;
    case Key::Right:
    case Key::Down:
        MoveFocus(1);
        break;
    case Key::Left:
    case Key::Up:
        MoveFocus(m_buttons.size() - 1);
        break;
    default:
        break;
    }
    return std::nullopt;
}

const Button* Box::FindButton(const Event& event) const
{
    const auto button = std::ranges::find_if(
        m_buttons, [&event](const Button& candidate) { return candidate.area.Contains(event.x, event.y); });
    return button != m_buttons.end() ? &*button : nullptr;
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
    m_window.Clear();
    int top = GetMargin();
    for (const std::u16string& line : m_lines)
    {
        m_window.DrawLine(line, GetMargin(), top);
        top += m_window.GetLineHeight();
    }
    for (const Button& button : m_buttons)
        m_window.DrawButton(button.area, button.label, &button == &m_buttons[m_focus]);
    m_window.Flush();
}

std::optional<int> ShowAndWait(std::u16string_view text, std::u16string_view caption, std::uint32_t type)
{
    if (GetButtons(type).empty())
        return std::nullopt;
    const auto window = ScreenWindow::Open();
    if (!window)
        return std::nullopt;
    Box box(*window, type);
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
