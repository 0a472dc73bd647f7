/*
 * Splits the elements of a contour into complete loops and loose pieces, has the pieces chained
 * and rebuilt, and returns both in one list. The polyline functions build on that list: one
 * polygonizes its entries from the back, the other insists on a single result.
 */
#include <cadcam/contours/connectcontours.h>

#include <cadcam/contours/ContourPiecesConnector.h>
#include <cadcam/contours/reconstructing.h>
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <iterator>
#include <ranges>
#include <utility>

namespace cadcam
{
namespace
{

using Contour = vx2dContour<double>;

/// Copies of the elements: loops that are complete, and what belongs to none.
struct Sorted
{
    std::vector<Contour> loops;
    std::vector<Contour::Element> loose;
};

Sorted FindLoops(const Contour& contour)
{
    const auto isGap = [](const Contour::Element& before, const Contour::Element& after)
    { return before->GetEndPoint() != after->GetStartPoint(); };

    Sorted sorted;
    const auto& elements = contour.GetElements();
    for (auto first = elements.begin(); first != elements.end();)
    {
        // A run ends at the element whose end differs from the next start, be it by a rounding
        // error. That element still belongs to the run, hence the step past it.
        const auto gap = std::adjacent_find(first, elements.end(), isGap);
        const auto last = gap == elements.end() ? gap : std::next(gap);
        std::vector<Contour::Element> run;
        std::ranges::transform(first,
                               last,
                               std::back_inserter(run),
                               [](const Contour::Element& element) { return CopyGeometry(*element); });
        first = last;

        // The run is tested as a whole: elements from A to B, B to A and A to C have no gap, but
        // end at C, so all three become loose. A single element is loose even if it closes on
        // itself.
        if (run.size() > 1 && run.front()->GetStartPoint() == run.back()->GetEndPoint())
            sorted.loops.emplace_back(std::move(run));
        else
            std::ranges::move(run, std::back_inserter(sorted.loose));
    }
    return sorted;
}

} // namespace

std::vector<Contour> ConnectContours(const Contour& contour, double tolerance)
{
    if (contour.GetElements().empty())
        return {};
    if (contour.IsClosed())
        return {contour};

    auto [connected, loose] = FindLoops(contour);
    for (const Contour& chain : ContourPiecesConnector(std::move(loose), tolerance).Connect())
    {
        Contour reconstructed = ReconstructContour(chain, tolerance);
        // Tested after the reconstruction, because that may move the ends. The loops from
        // FindLoops are not tested here.
        if (!IsZeroLength(reconstructed, tolerance))
            connected.push_back(std::move(reconstructed));
    }
    return connected;
}

std::vector<vx2dPolyLine<double>> ConnectContoursToPolyLines(const Contour& contour, double polygonizingTolerance,
                                                             double tolerance)
{

    std::vector<vx2dPolyLine<double>> polyLines;
    const std::vector<Contour> chains = ConnectContours(contour, tolerance);
    // The box sifts loops, too, and chains that fold back: with a tolerance of 0.1, a chain of
    // length 0.15 whose box has a diagonal of 0.08 gets this far and is dropped.
    for (const Contour& chain : std::views::reverse(chains))
        if (GetBoundingBoxDiagonal(chain.GetBoundingBox()) > tolerance + Rounding)
            polyLines.push_back(PolygonizeGeometry(chain, polygonizingTolerance));
    return polyLines;
}

vx2dPolyLine<double> ConnectContoursToPolyLine(const Contour& contour, double polygonizingTolerance, double tolerance)
{
    std::vector<vx2dPolyLine<double>> polyLines = ConnectContoursToPolyLines(contour, polygonizingTolerance, tolerance);
    // Counted after the small ones are gone, so a tiny stray chain doesn't cause the error,
    // whereas an empty contour does.
    if (polyLines.size() != 1)
        throw vxcadcamException(codes::CantConnectContours);
    return std::move(polyLines.front());
}

} // namespace cadcam
