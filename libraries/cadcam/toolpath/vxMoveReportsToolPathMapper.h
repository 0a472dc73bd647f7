#pragma once

#include <cadcam/toolpath/vxCNCMove.h>
#include <cadcam/toolpath/vxMoveReport.h>

#include <map>

/// The reports of a toolpath's moves. It keeps their moves alive.
class ROVAN_API vxMoveReportsToolPathMapper
{
public:
    using Move = misc::vxAutoPointer<cadcam::vxCNCMove>;

    void Clear() noexcept { m_reports.clear(); }
    [[nodiscard]] bool IsEmpty() const noexcept { return m_reports.empty(); }
    [[nodiscard]] std::size_t GetSize() const noexcept { return m_reports.size(); }

    [[nodiscard]] bool HasMoveReport(const Move& move) const { return m_reports.contains(move); }
    /// @throws misc::vxException for a move without one
    [[nodiscard]] const vxMoveReport& GetMoveReport(const Move& move) const;
    void SetMoveReport(const Move& move, const vxMoveReport& report) { m_reports.insert_or_assign(move, report); }

private:
    std::map<Move, vxMoveReport> m_reports;
};
