#pragma once

#include <misc/pack/ExtractorParameters.h>
#include <platform/ScreenWindow.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

/// Asks for the folder, and then shows how far the extraction is.
class ExtractionWindow
{
public:
    /// @param parent is the folder that is offered first; it ends in a backslash
    /// @param newFolder is to be created in the one that the user chooses
    ExtractionWindow(std::unique_ptr<platform::ScreenWindow> window, const pack::ExtractorParameters& parameters,
                     std::u16string parent, std::u16string newFolder);

    /// The folder to extract to; nothing when the user doesn't want to.
    [[nodiscard]] std::optional<std::u16string> AskForFolder();

    /// @param part of the whole, from 0 to 1
    void ShowProgress(double part);

private:
    using Area = platform::ScreenWindow::Area;
    using Event = platform::ScreenWindow::Event;

    enum class Answer
    {
        None,
        Accept,
        Refuse
    };

    [[nodiscard]] Answer Handle(const Event& event);
    [[nodiscard]] Answer HandleKey(platform::ScreenWindow::Key key);
    [[nodiscard]] Answer HandleClick(const Event& press, const Event& release);
    void SetParent(std::u16string parent);
    void LeaveParent();
    void Enter(std::size_t row);
    void Select(std::size_t row);
    void DrawQuestion();
    void DrawHead(const std::u16string& label);
    [[nodiscard]] Area GetRow(std::size_t row) const; ///< of those that are seen
    [[nodiscard]] int GetRowHeight() const;

    std::unique_ptr<platform::ScreenWindow> m_window;
    const pack::ExtractorParameters& m_parameters;
    const std::u16string m_newFolder;
    Area m_list;
    Area m_accept;
    Area m_refuse;
    Event m_press;

    std::u16string m_parent;
    std::vector<std::u16string> m_folders; ///< those in the parent, and ".." as the first
    std::size_t m_selected = 0;
    std::size_t m_firstSeen = 0;
};
