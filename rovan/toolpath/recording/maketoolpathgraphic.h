#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>
#include <rovan/toolpath/recording/Recording.h>

namespace tpgraphic
{

/// What is drawn of a recording, with its points, tools, and kinds of moves and feeds: all but the colours. It has an
/// operation for each of the programme, empty for those in which the tool does nothing, and shares the points.
[[nodiscard]] misc::vxAutoPointer<rovan::vxToolPathGraphic<float>> MakeToolpathGraphic(const Recording& recording);

} // namespace tpgraphic
