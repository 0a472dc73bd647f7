/*
 * Keeps a GTK list box in step with a map from its rows to their events. Add fills both and Forget
 * empties both. The callbacks for sorting, titles and clicks look rows up in the map, so a row in
 * the list needs its entry there.
 */
#include "EventList.h"

#include "widgets.h"

#include <algorithm>
#include <array>

EventList::EventList(std::function<void(const Event&)> goTo) : m_goTo(std::move(goTo))
{
    gtk_list_box_set_activate_on_single_click(GTK_LIST_BOX(m_list), TRUE);
    gtk_list_box_set_sort_func(GTK_LIST_BOX(m_list), Compare, this, nullptr);
    gtk_list_box_set_header_func(GTK_LIST_BOX(m_list), ShowTitle, this, nullptr);
    // The callbacks hold this object's address, so it must stay in place as long as the list can
    // call them.
    g_signal_connect(m_list, "row-activated", G_CALLBACK(OnRowActivated), this);
}

void EventList::Add(const Event& event)
{
    // Only the text counts: the first event with it keeps its kind and place.
    if (std::ranges::any_of(m_events, [&](const auto& shown) { return shown.second.text == event.text; }))
        return;
    GtkWidget* const label = gtk_label_new(event.text.c_str());
    gtk_label_set_xalign(GTK_LABEL(label), 0);
    gtk_label_set_line_wrap(GTK_LABEL(label), TRUE);
    GtkWidget* const row = gtk_list_box_row_new();
    gtk_container_add(GTK_CONTAINER(row), label);
    // Must come before the row joins the list, which sorts it in at once: Compare throws for a row
    // without an entry.
    m_events[GTK_LIST_BOX_ROW(row)] = event;
    gtk_widget_show_all(row);
    gtk_container_add(GTK_CONTAINER(m_list), row);
}

void EventList::Forget(const std::function<bool(const Event&)>& isOutdated)
{
    std::erase_if(m_events,
                  [&](const auto& shown)
                  {
                      if (!isOutdated(shown.second))
                          return false;
                      gtk_widget_destroy(GTK_WIDGET(shown.first));
                      return true;
                  });
}

void EventList::OnRowActivated(GtkListBox*, GtkListBoxRow* row, gpointer self)
{
    const auto& list = *static_cast<EventList*>(self);
    // A copy, so that it outlasts the entry if going there leads to Forget.
    const Event event = list.m_events.at(row);
    Try(list.m_list, [&] { list.m_goTo(event); });
}

gint EventList::Compare(GtkListBoxRow* first, GtkListBoxRow* second, gpointer self)
{
    const auto& events = static_cast<EventList*>(self)->m_events;
    // Below zero puts the first row higher: a Crash (1) against a Warning (5) gives -4.
    return static_cast<gint>(events.at(first).kind) - static_cast<gint>(events.at(second).kind);
}

void EventList::ShowTitle(GtkListBoxRow* row, GtkListBoxRow* before, gpointer self)
{
    // Indexed by Kind, so both must keep the same order.
    constexpr std::array Titles = {
        "Errors", "Crashes", "Cut into the finished part", "Axes beyond their limits", "Near misses", "Warnings"};
    GtkWidget* title = nullptr;
    if (before == nullptr || Compare(before, row, self) != 0)
    {
        const Kind kind = static_cast<EventList*>(self)->m_events.at(row).kind;
        title = gtk_label_new(nullptr);
        const std::string markup = std::string("<b>") + Titles.at(static_cast<std::size_t>(kind)) + "</b>";
        gtk_label_set_markup(GTK_LABEL(title), markup.c_str());
        gtk_label_set_xalign(GTK_LABEL(title), 0);
        gtk_widget_show(title);
    }
    // Null removes the title from a row that no longer begins its kind.
    gtk_list_box_row_set_header(row, title);
}
