#include "ToolpathColours.h"

#include "widgets.h"

#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <algorithm>

ToolpathColours::ToolpathColours()
{
    Connect(m_list, "changed", [this] { Choose(); });
}

void ToolpathColours::Show(vxRovanFacade& simulation)
{
    m_simulation = &simulation;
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
    const auto feed = std::ranges::find(m_modes, Mode::Feed);
    gtk_combo_box_set_active(GTK_COMBO_BOX(m_list), static_cast<int>(feed - m_modes.begin()) + 1);
}

void ToolpathColours::Choose()
{
    const int chosen = gtk_combo_box_get_active(GTK_COMBO_BOX(m_list));
    if (chosen > 0)
    {
        tpgraphic::vxToolpathBaseManager& toolpaths = *m_simulation->GetToolpathManager();
        toolpaths.GetIniParams().SetDrawMode(m_modes.at(static_cast<std::size_t>(chosen) - 1));
        toolpaths.RefreshColoring();
    }
    m_simulation->EnableToolpath(chosen > 0);
}
