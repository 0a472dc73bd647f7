/*
 * Closes outlines one by one and keeps their order. Since some may be dropped, an index in the
 * result need not match the one in the input.
 */
#include <cadcam/solids/repairoutlines.h>
#include <cadcam/contours/vx2dContourGapCloser.h>

#include <misc/core/vxException.h>

namespace cadcam
{

std::vector<vx2dContour<double>> RepairOutlines(const std::vector<vx2dContour<double>>& outlines, double gapTolerance)
{
    std::vector<vx2dContour<double>> repaired;
    for (const vx2dContour<double>& outline : outlines)
    {
        if (outline.GetElements().empty())
            continue;
        vx2dContour<double> joined =
            outline.IsValid(0) ? outline : vx2dContourGapCloser::CloseGaps(outline, gapTolerance, true);
        if (joined.GetElements().empty())
            continue;
        // The line is added whatever its length, even beyond gapTolerance: an outline from (0, 0)
        // to (10, 5) gets one from (10, 5) back to (0, 0).
        if (joined.GetStartPoint() != joined.GetEndPoint())
            joined.PushBack(vx2dLine<double>(joined.GetEndPoint(), joined.GetStartPoint()));
        if (!joined.IsClosed()) // not with coordinates that are no numbers
            throw misc::vxException(0, u"The contour is invalid, repairing it failed!");
        repaired.push_back(std::move(joined));
    }
    return repaired;
}

} // namespace cadcam
