#include "EventList.h"

#include "widgets.h"

#include <algorithm>

EventList::EventList(std::function<void(const Event&)> goTo) : m_goTo(std::move(goTo))
{
    gtk_list_box_set_activate_on_single_click(GTK_LIST_BOX(m_list), TRUE);
    g_signal_connect(m_list, "row-activated", G_CALLBACK(OnRowActivated), this);
}

bool EventList::Add(const Event& event)
{
    if (std::ranges::find(m_events, event.text, &Event::text) != m_events.end())
        return false;
    m_events.push_back(event);
    GtkWidget* const label = gtk_label_new(event.text.c_str());
    gtk_label_set_xalign(GTK_LABEL(label), 0);
    gtk_label_set_line_wrap(GTK_LABEL(label), TRUE);
    gtk_container_add(GTK_CONTAINER(m_list), label);
    gtk_widget_show_all(m_list);
    return true;
}

void EventList::ForgetRun()
{
    for (std::size_t index = m_events.size(); index-- != 0;)
        if (m_events[index].place)
        {
            gtk_widget_destroy(
                GTK_WIDGET(gtk_list_box_get_row_at_index(GTK_LIST_BOX(m_list), static_cast<gint>(index))));
            m_events.erase(m_events.begin() + static_cast<std::ptrdiff_t>(index));
        }
}

void EventList::OnRowActivated(GtkListBox*, GtkListBoxRow* row, gpointer self)
{
    const auto& list = *static_cast<EventList*>(self);
    const Event event = list.m_events.at(static_cast<std::size_t>(gtk_list_box_row_get_index(row)));
    Try(list.m_list, [&] { list.m_goTo(event); });
}
