#pragma once

#include <gtk/gtk.h>

#include <functional>

/// GTK passes no exception on, so each call from it ends here. A window tells of the error.
void Try(GtkWidget* widget, const std::function<void()>& action);

/// @param signal one that brings nothing but the widget
void Connect(GtkWidget* widget, const char* signal, std::function<void()> action);

GtkWidget* AddButton(GtkWidget* box, const char* text, std::function<void()> action);
/// A switch: the action looks whether it is on.
GtkWidget* AddSwitch(GtkWidget* box, const char* text, bool isOn, std::function<void()> action);

/// @returns the widget with bars to scroll it
GtkWidget* MakeScrollable(GtkWidget* widget);
