/*
 * Lets the user choose how the toolpath is coloured and explains the colours below the list. Show
 * fills the list from the modes available in a simulation and selects one, and the list's
 * "changed" signal then runs Choose, which passes the mode on and has the legend rewritten. Choose
 * uses the simulation that Show has stored, so Show must come first.
 */
#include "ToolpathColours.h"

#include "../simulate/ToolpathLegend.h"
#include "widgets.h"

#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <algorithm>
#include <cmath>

namespace
{

/// A square in the colour, and the text, as GTK marks texts up. Lines don't break within it.
std::string WriteEntry(const ToolpathColour& entry)
{
    std::string words = entry.meaning;
    // The replacement contains no plain blank, so the search can go on from the same place and
    // still ends.
    for (std::size_t blank = words.find(' '); blank != std::string::npos; blank = words.find(' ', blank))
        words.replace(blank, 1, "\u00A0");
    // From 0..1 to 0..255: 0.5 gives 127.5, rounded to 128, which is written as 80.
    const auto toByte = [](float part) { return static_cast<int>(std::lround(part * 255)); };
    const misc::vxColor& color = entry.color;
    // Escapes characters such as & and < in the words, which would otherwise break the markup.
    char* const markup = g_markup_printf_escaped("<span foreground=\"#%02x%02x%02x\">\u25A0</span>\u00A0%s",
                                                 toByte(color.GetRed()),
                                                 toByte(color.GetGreen()),
                                                 toByte(color.GetBlue()),
                                                 words.c_str());
    const std::string text = markup;
    g_free(markup);
    return text;
}

} // namespace

ToolpathColours::ToolpathColours()
{
    gtk_label_set_xalign(GTK_LABEL(m_legend), 0);
    gtk_label_set_line_wrap(GTK_LABEL(m_legend), TRUE);
    gtk_box_pack_start(GTK_BOX(m_widget), m_list, FALSE, FALSE, 0);
    gtk_box_pack_start(GTK_BOX(m_widget), m_legend, FALSE, FALSE, 0);
    Connect(m_list, "changed", [this] { Choose(); });
}

void ToolpathColours::Show(vxRovanFacade& simulation)
{
    // Must come before the list is emptied: that can already emit "changed", and Choose would then
    // use the previous simulation.
    m_simulation = &simulation;
    m_modes.clear();
    gtk_combo_box_text_remove_all(GTK_COMBO_BOX_TEXT(m_list));
    gtk_combo_box_text_append_text(GTK_COMBO_BOX_TEXT(m_list), "No toolpath");
    for (int number = Mode::Toolnumber; number <= Mode::RemovedMaterial; ++number)
    {
        const Mode mode = static_cast<Mode>(number);
        if (!simulation.GetToolpathManager()->IsDrawModeAvailable(mode))
            continue;
        const std::string caption = simulation.GetToolpathManager()->GetDrawModeCaption(mode).ToAscii();
        gtk_combo_box_text_append_text(GTK_COMBO_BOX_TEXT(m_list), ("Toolpath: " + caption).c_str());
        m_modes.push_back(mode);
    }
    // The entry "No toolpath" shifts the list by one: a mode at index 2 is entry 3. Selecting it
    // runs Choose.
    const auto feed = std::ranges::find(m_modes, Mode::Feed);
    gtk_combo_box_set_active(GTK_COMBO_BOX(m_list), static_cast<int>(feed - m_modes.begin()) + 1);
}

void ToolpathColours::Choose()
{
    const int chosen = gtk_combo_box_get_active(GTK_COMBO_BOX(m_list));
    // Neither 0, "No toolpath", nor -1, nothing selected, has a mode in m_modes.
    if (chosen > 0)
    {
        tpgraphic::vxToolpathBaseManager& toolpaths = *m_simulation->GetToolpathManager();
        toolpaths.GetIniParams().SetDrawMode(m_modes.at(static_cast<std::size_t>(chosen) - 1));
        toolpaths.RefreshColoring();
    }
    // Before ShowLegend, which asks whether the toolpath is enabled.
    m_simulation->EnableToolpath(chosen > 0);
    ShowLegend();
}

void ToolpathColours::ShowLegend()
{
    // Stays empty without a toolpath, which clears the old legend. The plain blanks between
    // entries are where the label may wrap.
    std::string text;
    if (m_simulation->IsToolpathEnabled())
        for (const ToolpathColour& entry :
             GetLegend(*m_simulation, m_simulation->GetToolpathManager()->GetIniParams().GetDrawMode()))
            text += (text.empty() ? "" : "   ") + WriteEntry(entry);
    gtk_label_set_markup(GTK_LABEL(m_legend), text.c_str());
}
