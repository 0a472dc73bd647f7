#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>
#include <rovan/toolpath/recording/Recording.h>
#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <array>
#include <span>

namespace tpgraphic
{

/// The way of one tool, and how it is drawn: one keeper for each operation that was recorded.
struct ColouredToolpath
{
    const Recording& recording;
    rovan::vxToolPathGraphic<float>& graphic;
};

/// What colours depend on beside the toolpaths.
struct ColouringSituation
{
    std::array<misc::vxstring, 2> rotaryAxes; ///< the machine's first two, by name; empty where there is none
    std::size_t currentOperation = 0;         ///< where the simulation stands
};

/// Gives all points their colours, and makes the points and lines thick that stand out, as the draw mode of the
/// settings says.
///
/// What is measured is measured over all toolpaths first, so that one legend holds for all of them. A scheme that is
/// fitted to it is kept in the settings.
/// @throws vxRovanToolpathExceptionHandler where the programme or the scheme doesn't suit the mode
void ColourToolpaths(std::span<const ColouredToolpath> toolpaths, vxToolpathGraphicIniParams& settings,
                     const ColouringSituation& situation);

} // namespace tpgraphic
