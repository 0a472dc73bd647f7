/*
 * Draws a folder chooser by hand in a ScreenWindow and afterwards uses the same window for a
 * progress bar. AskForFolder waits for events; Handle turns each into an Answer, and anything but
 * Accept or Refuse leads to a new drawing. Each change of folder goes through SetParent, which
 * reads the list anew, and each change of the selection through Select, which also scrolls. The
 * areas are worked out once in the constructor, and both the drawing and the clicks go by them.
 * m_parent keeps the accepted folder, so the progress shows where the files go.
 */
#include <apps/extractor/ExtractionWindow.h>

#include <platform/file.h>
#include <platform/path.h>
#include <platform/text.h>

#include <algorithm>
#include <system_error>
#include <utility>

namespace
{

constexpr int Columns = 70;
constexpr std::size_t Rows = 12;
constexpr int RowMargin = 3; ///< above and below its text

/// As the user writes paths. Of a long one the end tells more.
std::u16string ShowPath(std::u16string_view path)
{
    std::u16string shown = platform::DecodeText(platform::ToExactSystemPath(path));
    // Of 100 characters the first 33 give way to the three dots, which leaves 3 + 67 = 70.
    if (shown.size() > Columns)
        shown.replace(0, shown.size() - Columns + 3, u"...");
    return shown;
}

// The result is never empty: HandleKey takes size() - 1 for the last row, and Enter takes row 0
// for the way up.
std::vector<std::u16string> ListFolders(std::u16string_view parent)
{
    std::vector<std::u16string> folders = {u".."};
    try
    {
        for (const platform::FolderEntry& entry : platform::ListFolder(parent))
        {
            if (entry.isFolder && !entry.name.starts_with(u'.'))
                folders.push_back(entry.name);
        }
    }
    catch (const std::system_error&)
    {
        return {u".."}; // closed to this user, who can only go back
    }
    return folders;
}

} // namespace

// Keeps a reference to the parameters, so they must outlive this object. With a line of 20 and
// characters of 8 pixels the list is 560 wide, m_refuse starts at 20 + 560 - 96 = 484 and m_accept
// at 484 - 96 - 20 = 368.
ExtractionWindow::ExtractionWindow(std::unique_ptr<platform::ScreenWindow> window,
                                   const pack::ExtractorParameters& parameters, std::u16string parent,
                                   std::u16string newFolder)
    : m_window(std::move(window)), m_parameters(parameters), m_newFolder(std::move(newFolder))
{
    const int line = m_window->GetLineHeight();
    const int width = Columns * m_window->GetCharacterWidth();
    const int buttonWidth = 12 * m_window->GetCharacterWidth();
    m_list = {line, 4 * line, width, static_cast<int>(Rows) * GetRowHeight()};
    const int buttonTop = m_list.y + m_list.height + line;
    m_refuse = {line + width - buttonWidth, buttonTop, buttonWidth, 2 * line};
    m_accept = {m_refuse.x - buttonWidth - line, buttonTop, buttonWidth, 2 * line};
    SetParent(std::move(parent));
    m_window->Show(width + 2 * line, buttonTop + 3 * line, m_parameters.caption);
}

std::optional<std::u16string> ExtractionWindow::AskForFolder()
{
    while (const auto event = m_window->WaitForEvent())
    {
        const Answer answer = Handle(*event);
        if (answer == Answer::Accept)
            return m_parent + m_newFolder;
        if (answer == Answer::Refuse)
            break;
        DrawQuestion();
    }
    return std::nullopt;
}

auto ExtractionWindow::Handle(const Event& event) -> Answer
{
    switch (event.kind)
    {
    case Event::Kind::Key:
        return HandleKey(event.key);
    case Event::Kind::Press:
        m_press = event;
        return Answer::None;
    case Event::Kind::Release:
        // The press is used up, so a second release can't be paired with it.
        return HandleClick(std::exchange(m_press, {}), event);
    case Event::Kind::Scroll:
        return HandleKey(event.lines < 0 ? platform::ScreenWindow::Key::Up : platform::ScreenWindow::Key::Down);
    case Event::Kind::Close:
        return Answer::Refuse;
    default:
        return Answer::None;
    }
}

auto ExtractionWindow::HandleKey(platform::ScreenWindow::Key key) -> Answer
{
    using Key = platform::ScreenWindow::Key;
    switch (key)
    {
    case Key::Enter:
        // What is accepted is the folder in the head; the selected row has no part in it.
        return Answer::Accept;
    case Key::Escape:
        return Answer::Refuse;
    case Key::Up:
        // The row is unsigned: at 0 nothing is subtracted, where 0 - 1 would wrap.
        Select(m_selected - std::min<std::size_t>(m_selected, 1));
        break;
    case Key::Down:
        Select(std::min(m_selected + 1, m_folders.size() - 1));
        break;
    case Key::Left:
        LeaveParent();
        break;
    case Key::Right:
        Enter(m_selected);
        break;
    default:
        break;
    }
    return Answer::None;
}

auto ExtractionWindow::HandleClick(const Event& press, const Event& release) -> Answer
{
    const auto isHit = [&](const Area& area)
    { return area.Contains(press.x, press.y) && area.Contains(release.x, release.y); };
    if (isHit(m_accept))
        return Answer::Accept;
    if (isHit(m_refuse))
        return Answer::Refuse;
    for (std::size_t row = 0; row < Rows && m_firstSeen + row < m_folders.size(); ++row)
    {
        if (isHit(GetRow(row)))
        {
            Enter(m_firstSeen + row);
            // Enter may have replaced m_folders and m_firstSeen, by which the loop goes.
            break;
        }
    }
    return Answer::None;
}

// The path must end in a backslash, since Enter and AskForFolder append names to it as it is.
void ExtractionWindow::SetParent(std::u16string parent)
{
    m_parent = std::move(parent);
    m_folders = ListFolders(m_parent);
    Select(0);
}

void ExtractionWindow::LeaveParent()
{
    const std::size_t end = m_parent.size() < 2 ? m_parent.npos : m_parent.rfind(u'\\', m_parent.size() - 2);
    if (end != m_parent.npos)
        SetParent(m_parent.substr(0, end + 1));
}

void ExtractionWindow::Enter(std::size_t row)
{
    if (row == 0)
        LeaveParent();
    else
        SetParent(m_parent + m_folders[row] + u'\\');
}

void ExtractionWindow::Select(std::size_t row)
{
    m_selected = row;
    // Scrolls no further than needed: with row 15 and m_firstSeen 0 the bounds are 4 and 15, so
    // rows 4 to 15 are seen. The inner min keeps the subtraction from wrapping in the first rows.
    m_firstSeen = std::clamp(m_firstSeen, row - std::min(row, Rows - 1), row);
}

auto ExtractionWindow::GetRow(std::size_t row) const -> Area
{
    return {m_list.x, m_list.y + static_cast<int>(row) * GetRowHeight(), m_list.width, GetRowHeight()};
}

int ExtractionWindow::GetRowHeight() const
{
    return m_window->GetLineHeight() + 2 * RowMargin;
}

void ExtractionWindow::DrawQuestion()
{
    m_window->Clear();
    DrawHead(m_parameters.folderLabel);
    m_window->DrawFrame(m_list);
    for (std::size_t row = 0; row < Rows && m_firstSeen + row < m_folders.size(); ++row)
    {
        const Area area = GetRow(row);
        const std::u16string_view name = m_folders[m_firstSeen + row];
        // One character stays free on either side.
        m_window->DrawLine(name.substr(0, Columns - 2), area.x + m_window->GetCharacterWidth(), area.y + RowMargin);
        if (m_firstSeen + row == m_selected)
            m_window->DrawFrame(area);
    }
    m_window->DrawButton(m_accept, m_parameters.acceptLabel, true);
    m_window->DrawButton(m_refuse, m_parameters.refuseLabel, false);
    m_window->Flush();
}

void ExtractionWindow::DrawHead(const std::u16string& label)
{
    const int line = m_window->GetLineHeight();
    m_window->DrawLine(label, line, line);
    m_window->DrawLine(ShowPath(m_parent + m_newFolder), line, 2 * line);
}

void ExtractionWindow::ShowProgress(double part)
{
    // A wish to close the window is dropped here too, so the extraction goes on.
    while (m_window->TakeEvent())
    {
        // The window is drawn anew all the time, and there is nothing to press.
    }
    m_window->Clear();
    DrawHead(m_parameters.progressLabel);
    const Area whole{m_list.x, m_list.y, m_list.width, 2 * m_window->GetLineHeight()};
    m_window->DrawFrame(whole);
    m_window->Fill({whole.x, whole.y, static_cast<int>(part * whole.width), whole.height});
    m_window->Flush();
}
