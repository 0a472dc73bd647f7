#pragma once

#include <rovan/clif/CLIFCommandOf.h>

#include <cadcam/curves/vx3dLine.h>

#include <misc/core/Given.h>
#include <misc/core/Kept.h>
#include <misc/core/vxstring.h>

#include <vector>

/// When the stock falls apart, the pieces that hold one of the points or meet one of the lines stay.
class ROVAN_API vxCLIFKeepPartsCommand final
    : public rovan::CLIFCommandOf<vxCLIFKeepPartsCommand, vxCLIFCommandKind::KeepParts>
{
public:
    using Points = std::vector<cadcam::vxTPoint3d<float>>;
    using Lines = std::vector<cadcam::vx3dLine<float>>;

    /// @param isPersistent also for later cuts
    vxCLIFKeepPartsCommand(const Points& points, const misc::vxstring& stockId, bool isPersistent);
    vxCLIFKeepPartsCommand(const Lines& lines, const misc::vxstring& stockId, bool isPersistent);

    [[nodiscard]] const Lines& GetLines() const noexcept { return m_lines; }
    [[nodiscard]] const Points& GetPoints() const noexcept { return m_points; }
    [[nodiscard]] bool IsPersistent() const noexcept { return m_isPersistent; }
    [[nodiscard]] const misc::vxstring& GetStockID() const noexcept { return m_stockId; }

    bool operator==(const vxCLIFKeepPartsCommand& other) const;

private:
    misc::Given<Lines> m_lines;
    misc::Given<Points> m_points;
    bool m_isPersistent;
    misc::Kept<misc::vxstring> m_stockId;
};
