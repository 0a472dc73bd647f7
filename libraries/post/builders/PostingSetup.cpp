/*
 * Takes a tool's radius as the farthest X or Y reach of its bounding box, at least 0.
 */
#include <post/builders/PostingSetup.h>

#include <cadcam/tools/base/vxTool.h>

#include <algorithm>

namespace post
{

double GetToolRadius(const cadcam::vxTool& tool)
{
    const auto box = tool.GetBoundingBox(cadcam::ToolParts::All);
    return std::max({0.0, -box.min.x, -box.min.y, box.max.x, box.max.y});
}

} // namespace post
