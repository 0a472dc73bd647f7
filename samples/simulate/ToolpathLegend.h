#pragma once

#include <rovan/host/vxRovanFacade.h>
#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

#include <string>
#include <vector>

/// A colour of the toolpath, and what it means.
struct ToolpathColour
{
    misc::vxColor color;
    std::string meaning;
};

/// To be asked when the toolpath is shown: the values of some colours follow those of the programme.
std::vector<ToolpathColour> GetLegend(vxRovanFacade& simulation,
                                      tpgraphic::vxToolpathColorScheme::ToolpathDrawModes mode);
