#pragma once

#include <cadcam/curves/vx3dLine.h>
#include <cadcam/posted/MoveAttributeOf.h>

#include <misc/core/vxstring.h>

#include <vector>

/// When the stock falls apart, the pieces that hold one of the points or meet one of the lines stay.
class ROVAN_API vxKeepPartsAttribute final : public opCollection::MoveAttributeOf<vxKeepPartsAttribute>
{
public:
    using Points = std::vector<cadcam::vxTPoint3d<float>>;
    using Lines = std::vector<cadcam::vx3dLine<float>>;

    /// @param isPersistent also for later cuts
    vxKeepPartsAttribute(const Points& points, const Lines& lines, const misc::vxstring& stockId, bool isPersistent);
    vxKeepPartsAttribute(const Lines& lines, const misc::vxstring& stockId, bool isPersistent)
        : vxKeepPartsAttribute({}, lines, stockId, isPersistent)
    {
    }

    [[nodiscard]] const Points& GetPoints() const noexcept { return m_points; }
    [[nodiscard]] const Lines& GetLines() const noexcept { return m_lines; }
    [[nodiscard]] const misc::vxstring& GetStockId() const noexcept { return m_stockId; }
    [[nodiscard]] bool IsPersistent() const noexcept { return m_isPersistent; }

    bool operator==(const vxKeepPartsAttribute& other) const;

private:
    Points m_points;
    Lines m_lines;
    misc::vxstring m_stockId;
    bool m_isPersistent;
};
