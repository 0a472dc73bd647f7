/*
 * Keeps the contours of a region together with numbers that tell how they lie inside each other,
 * and builds such regions from loose closed polylines. The two vectors run in parallel: one index
 * addresses both. CreateMultipleClosedPolyLines groups and orients contours before the constructor
 * checks them; GetAllContours flattens regions again, and RegroupMultipleClosedPolyLines chains
 * the two to split each region by another modulus.
 */
#include <cadcam/polygons/vx2dMultipleClosedPolyLine.h>

#include <cadcam/errors/raising.h>
#include <cadcam/polygons/nesting.h>

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

namespace cadcam
{
namespace
{

[[noreturn]] void ThrowIn(std::u16string_view function, std::u16string_view message)
{
    ThrowAt(std::u16string(u"cadcam::vx2dMultipleClosedPolyLine<double>::").append(function), message);
}

template <class List>
void CheckIndex(std::u16string_view function, const List& contours, std::size_t index)
{
    if (index >= contours.size())
        ThrowIn(function, u"Contour index is out of range.");
}

} // namespace

template <class T>
vx2dMultipleClosedPolyLine<T>::vx2dMultipleClosedPolyLine(std::vector<PolyLine> contours,
                                                          std::vector<std::uint64_t> inclusionNumbers)
    : m_contours(std::move(contours)), m_inclusionNumbers(std::move(inclusionNumbers))
{
    constexpr std::u16string_view Function = u"vx2dMultipleClosedPolyLine";
    if (m_contours.size() != m_inclusionNumbers.size())
        ThrowIn(Function, u"Contour vector and inclusion number vector must have the same size.");
    // The 0 may stand at any place: {1, 0} passes, {0, 0} does not. Two empty vectors pass the
    // size check but fail here, having no 0.
    const auto outerCount = std::ranges::count(m_inclusionNumbers, 0U);
    if (outerCount > 1)
        ThrowIn(Function, u"Only one outer contour is allowed.");
    if (outerCount == 0)
        ThrowIn(Function, u"There must be one outer contour.");
}

template <class T>
vx2dPolyLine<T>& vx2dMultipleClosedPolyLine<T>::GetContour(std::size_t index)
{
    CheckIndex(u"GetContour", m_contours, index);
    // Edits through this reference don't touch the stored number, so IsHole answers from the old
    // nesting until CalculateInclusionNumbers runs.
    return m_contours[index];
}

template <class T>
const vx2dPolyLine<T>& vx2dMultipleClosedPolyLine<T>::GetContour(std::size_t index) const
{
    CheckIndex(u"GetContour", m_contours, index);
    return m_contours[index];
}

template <class T>
std::uint64_t vx2dMultipleClosedPolyLine<T>::GetInclusionNumber(std::size_t index) const
{
    if (m_contours.empty())
        ThrowIn(u"GetInclusionNumber", u"No contours to calculate inclusion number.");
    CheckIndex(u"GetInclusionNumber", m_contours, index);
    return m_inclusionNumbers[index];
}

template <class T>
bool vx2dMultipleClosedPolyLine<T>::IsHole(std::size_t index) const
{
    CheckIndex(u"IsHole", m_contours, index);
    // Odd numbers are holes: 0 is the outline, 1 a hole, 2 an island in it, 3 a hole in that
    // island.
    return m_inclusionNumbers[index] % 2 != 0;
}

template <class T>
void vx2dMultipleClosedPolyLine<T>::CalculateInclusionNumbers()
{
    m_inclusionNumbers = cadcam::CalculateInclusionNumbers(m_contours, false);
}

// The member definitions stand in this file, so another element type needs its own instantiation
// here to link.
template class vx2dMultipleClosedPolyLine<double>;

std::vector<vx2dMultipleClosedPolyLine<double>>
CreateMultipleClosedPolyLines(const std::vector<vx2dPolyLine<double>>& closedPolyLines, std::uint64_t modulus,
                              bool validate)
{
    std::vector<vx2dMultipleClosedPolyLine<double>> regions;
    for (PolygonGroup& group : GroupPolygonsByInclusion(closedPolyLines, modulus, validate))
    {
        // Must come before the next line, which moves both vectors out of the group.
        OrientByInclusion(group.polygons, true, group.inclusionNumbers);
        regions.emplace_back(std::move(group.polygons), std::move(group.inclusionNumbers));
    }
    return regions;
}

void RegroupMultipleClosedPolyLines(std::vector<vx2dMultipleClosedPolyLine<double>>& regions, std::uint64_t modulus)
{
    if (modulus == 0)
        return;
    std::vector<vx2dMultipleClosedPolyLine<double>> regrouped;
    // Each region is regrouped by itself, so contours of different regions never mix. With modulus
    // 2, numbers 0, 1, 2 give two regions: the outline with its hole, and the island.
    for (const auto& region : regions)
        std::ranges::move(CreateMultipleClosedPolyLines(GetAllContours({region}), modulus, false),
                          std::back_inserter(regrouped));
    // Assigned only after the loop, so an exception on the way leaves the caller's regions
    // unchanged.
    regions = std::move(regrouped);
}

std::vector<vx2dPolyLine<double>> GetAllContours(const std::vector<vx2dMultipleClosedPolyLine<double>>& regions)
{
    std::vector<vx2dPolyLine<double>> contours;
    for (const auto& region : regions)
        for (std::size_t i = 0; i < region.GetContoursCount(); ++i)
            contours.push_back(region.GetContour(i));
    return contours;
}

} // namespace cadcam
