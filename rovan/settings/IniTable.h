#pragma once

#include <rovan/settings/IniSetting.h>

#include <vector>

/// All settings that the application's ini file holds, in the order in which they are written.
class IniTable
{
public:
    using Settings = std::vector<IniSetting>;

    /// What every record writes, before and after the two below.
    Settings first = Join({ListStart(), ListCollisions(), ListProximity()});
    Settings background = ListBackground();
    Settings view = Join({ListViews(), ListScreen()}); ///< what users change while they look at the machine
    Settings last = Join({ListDrawing(), ListOverlays(), ListRunning(), ListMeshes()});

    [[nodiscard]] static const IniTable& Get();

private:
    static Settings Join(const std::vector<Settings>& lists);

    static Settings ListStart();
    static Settings ListCollisions();
    static Settings ListProximity();
    static Settings ListBackground();
    static Settings ListViews();
    static Settings ListScreen();
    static Settings ListDrawing();
    static Settings ListOverlays();
    static Settings ListRunning();
    static Settings ListMeshes();
};
