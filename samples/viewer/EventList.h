#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>

#include <gtk/gtk.h>

#include <functional>
#include <optional>
#include <string>
#include <vector>

/// What goes wrong, a line for each. A click on one with a place goes there.
class EventList
{
public:
    struct Place
    {
        vxRovanPluginNotificationHandler::OperationIterator operation;
        vxRovanPluginNotificationHandler::MoveIterator move;
        double fraction = 1; ///< of the move
        double depth = 0;    ///< of a contact, at least
    };
    struct Event
    {
        std::string text;
        std::optional<Place> place;
    };

    explicit EventList(std::function<void(const Event&)> goTo);

    [[nodiscard]] GtkWidget* GetWidget() const noexcept { return m_list; }

    /// @returns false when it is there already, since the simulation comes by a second time
    bool Add(const Event& event);
    /// Only what has no place stays, such as what is wrong with the machine.
    void ForgetRun();

private:
    static void OnRowActivated(GtkListBox* list, GtkListBoxRow* row, gpointer self);

    GtkWidget* const m_list = gtk_list_box_new();
    std::function<void(const Event&)> m_goTo;
    std::vector<Event> m_events;
};
