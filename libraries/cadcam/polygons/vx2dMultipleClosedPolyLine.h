#pragma once

#include <cadcam/curves/vx2dPolyLine.h>

#include <cstddef>
#include <cstdint>
#include <vector>

namespace cadcam
{

/// A region of the plane: one outline, and the closed polylines in it, each with its inclusion number (see nesting.h).
template <class T>
class vx2dMultipleClosedPolyLine
{
public:
    using PolyLine = vx2dPolyLine<T>;

    /// Begins without any contours.
    vx2dMultipleClosedPolyLine() = default;

    /// @throws misc::vxException unless there is one number for each contour, and exactly one of them is 0
    vx2dMultipleClosedPolyLine(std::vector<PolyLine> contours, std::vector<std::uint64_t> inclusionNumbers);

    [[nodiscard]] std::size_t GetContoursCount() const noexcept { return m_contours.size(); }

    /// These throw misc::vxException "...: Contour index is out of range."
    [[nodiscard]] PolyLine& GetContour(std::size_t index);
    [[nodiscard]] const PolyLine& GetContour(std::size_t index) const;
    [[nodiscard]] std::uint64_t GetInclusionNumber(std::size_t index) const;
    [[nodiscard]] bool IsHole(std::size_t index) const;

    /// To be called when contours have been changed.
    /// @throws as cadcam::CalculateInclusionNumbers
    void CalculateInclusionNumbers();

private:
    std::vector<PolyLine> m_contours;
    std::vector<std::uint64_t> m_inclusionNumbers; ///< one for each contour
};

extern template class vx2dMultipleClosedPolyLine<double>;

/// One region for each group of GroupPolygonsByInclusion, with outlines and islands clockwise and holes
/// counter-clockwise.
/// @param modulus 2 makes each island a region of its own, 0 leaves it where it lies
/// @throws as GroupPolygonsByInclusion
[[nodiscard]] std::vector<vx2dMultipleClosedPolyLine<double>>
CreateMultipleClosedPolyLines(const std::vector<vx2dPolyLine<double>>& closedPolyLines, std::uint64_t modulus,
                              bool validate);

/// Splits the regions by another modulus. 0 leaves them as they are, also when they have been split before.
void RegroupMultipleClosedPolyLines(std::vector<vx2dMultipleClosedPolyLine<double>>& regions, std::uint64_t modulus);

/// Copies, region by region.
[[nodiscard]] std::vector<vx2dPolyLine<double>>
GetAllContours(const std::vector<vx2dMultipleClosedPolyLine<double>>& regions);

} // namespace cadcam
