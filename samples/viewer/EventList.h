#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>

#include <gtk/gtk.h>

#include <functional>
#include <map>
#include <optional>
#include <string>

/// What goes wrong, a line for each, the worst first. A click on one with a place goes there.
class EventList
{
public:
    /// In the order of the list, where each kind has a title.
    enum class Kind
    {
        Error,
        Crash,
        Gouge,
        Limit,
        NearMiss,
        Warning
    };
    struct Place
    {
        vxRovanPluginNotificationHandler::OperationIterator operation;
        vxRovanPluginNotificationHandler::MoveIterator move;
        double fraction = 1; ///< of the move
        double depth = 0;    ///< of a contact, at least
    };
    struct Event
    {
        Kind kind = Kind::Warning;
        std::string text;
        std::optional<Place> place;
    };

    explicit EventList(std::function<void(const Event&)> goTo);

    [[nodiscard]] GtkWidget* GetWidget() const noexcept { return m_list; }

    /// Once, though the simulation may come by a second time.
    void Add(const Event& event);
    void Forget(const std::function<bool(const Event&)>& isOutdated);

private:
    static void OnRowActivated(GtkListBox* list, GtkListBoxRow* row, gpointer self);
    static gint Compare(GtkListBoxRow* first, GtkListBoxRow* second, gpointer self);
    static void ShowTitle(GtkListBoxRow* row, GtkListBoxRow* before, gpointer self);

    GtkWidget* const m_list = gtk_list_box_new();
    std::function<void(const Event&)> m_goTo;
    std::map<GtkListBoxRow*, Event> m_events;
};
