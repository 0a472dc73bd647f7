#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <gtk/gtk.h>

#include <vector>

/// By what the toolpath is coloured, as a list to choose from, and below it what the colours mean.
class ToolpathColours
{
public:
    ToolpathColours();

    [[nodiscard]] GtkWidget* GetWidget() const noexcept { return m_widget; }

    /// Offers what says something about the loaded programme, and begins with its feeds.
    void Show(vxRovanFacade& simulation);

private:
    using Mode = tpgraphic::vxToolpathColorScheme::ToolpathDrawModes;

    void Choose();
    void ShowLegend();

    vxRovanFacade* m_simulation = nullptr;
    std::vector<Mode> m_modes; ///< in the order of the list, whose first entry is no toolpath
    GtkWidget* const m_widget = gtk_box_new(GTK_ORIENTATION_VERTICAL, 4);
    GtkWidget* const m_list = gtk_combo_box_text_new();
    GtkWidget* const m_legend = gtk_label_new(nullptr);
};
