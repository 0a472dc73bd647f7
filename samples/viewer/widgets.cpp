/*
 * Builds small GTK controls and routes their signals to C++ callables. What AddButton and
 * AddSwitch are given goes on to Connect, which keeps it on the heap and runs it inside Try. An
 * exception that Try knows thus ends in a modal box over the sender's window, not in GTK's C
 * frames.
 */
#include "widgets.h"

#include <misc/core/vxException.h>

#include <string>

namespace
{

void ShowError(GtkWidget* widget, const std::string& error)
{
    // The text is an argument of "%s", never the format itself, so a percent sign in it does no
    // harm.
    GtkWidget* const dialog = gtk_message_dialog_new(GTK_WINDOW(gtk_widget_get_toplevel(widget)),
                                                     GTK_DIALOG_MODAL,
                                                     GTK_MESSAGE_ERROR,
                                                     GTK_BUTTONS_CLOSE,
                                                     "%s",
                                                     error.c_str());
    // Runs a nested main loop until the box is answered; timers and other event sources go on
    // firing meanwhile.
    gtk_dialog_run(GTK_DIALOG(dialog));
    gtk_widget_destroy(dialog);
}

} // namespace

void Try(GtkWidget* widget, const std::function<void()>& action)
{
    try
    {
        action();
    }
    catch (const misc::vxException& error) // what the component raises; it is no std::exception
    {
        ShowError(widget, error.GetMessageWithHistory().ToAscii());
    }
    catch (const std::exception& error)
    {
        ShowError(widget, error.what());
    }
}

void Connect(GtkWidget* widget, const char* signal, std::function<void()> action)
{
    using Action = std::function<void()>;
    // The closure owns the heap copy: GLib calls the deleter when the handler goes, at the latest
    // with the widget.
    g_signal_connect_data(
        widget,
        signal,
        G_CALLBACK(+[](GtkWidget* sender, gpointer data) { Try(sender, *static_cast<Action*>(data)); }),
        new Action(std::move(action)),
        [](gpointer data, GClosure*) { delete static_cast<Action*>(data); },
        GConnectFlags{});
}

GtkWidget* AddButton(GtkWidget* box, const char* text, std::function<void()> action)
{
    GtkWidget* const button = gtk_button_new_with_label(text);
    gtk_box_pack_start(GTK_BOX(box), button, FALSE, FALSE, 0);
    Connect(button, "clicked", std::move(action));
    return button;
}

GtkWidget* AddSwitch(GtkWidget* box, const char* text, bool isOn, std::function<void()> action)
{
    GtkWidget* const button = gtk_check_button_new_with_label(text);
    // Set before the handler is connected, so the initial state doesn't run the action.
    gtk_toggle_button_set_active(GTK_TOGGLE_BUTTON(button), isOn);
    gtk_box_pack_start(GTK_BOX(box), button, FALSE, FALSE, 0);
    Connect(button, "toggled", std::move(action));
    return button;
}

GtkWidget* MakeScrollable(GtkWidget* widget)
{
    GtkWidget* const scrolled = gtk_scrolled_window_new(nullptr, nullptr);
    gtk_container_add(GTK_CONTAINER(scrolled), widget);
    return scrolled;
}
