#pragma once

#include <cadcam/toolpath/vxGenericMarker.h>
#include <cadcam/toolpath/vxMoveReportsToolPathMapper.h>
#include <cadcam/toolpath/vxTPPass.h>

#include <misc/core/units.h>

#include <map>

namespace cadcam
{

/// The way of a tool along a part, before a machine is known: passes, which consist of slices, sections, fits and at
/// last moves. To see only the moves, go through the toolpath itself:
///
///     for (const auto& move : toolpath)
///         ...
class ROVAN_API vxToolPath final : public ToolpathLevel<vxTPPass>
{
public:
    using Units = measures::vxUnitsFactory::Units;
    using Markers = std::vector<vxGenericMarker>;

    [[nodiscard]] Units GetUnits() const noexcept { return m_units; }
    /// Says what the numbers mean, and leaves them as they are.
    /// @throws vxmeasuresException UnknownUnits
    void SetUnits(Units units);

    /// The toolpath has no moves, markers and reports any more. Moves that others hold, too, go on to live.
    void ReleaseMoves() noexcept;

    [[nodiscard]] bool HasGenericMarkers(const Move& move) const { return m_markers.contains(move); }
    /// @throws misc::vxException for a move without one
    [[nodiscard]] const Markers& GetGenericMarkers(const Move& move) const;
    void AddGenericMarker(const Move& move, const vxGenericMarker& marker) { m_markers[move].push_back(marker); }
    /// All moves that have markers, each once, in the order of the toolpath.
    [[nodiscard]] std::vector<std::pair<Move, Markers>> CollectGenericMarkers() const;

    [[nodiscard]] vxMoveReportsToolPathMapper& GetMoveReportsMapper() noexcept { return m_reports; }
    [[nodiscard]] const vxMoveReportsToolPathMapper& GetMoveReportsMapper() const noexcept { return m_reports; }

private:
    Units m_units = measures::vxUnitsFactory::Metric;
    std::map<Move, Markers> m_markers; ///< keeps their moves alive
    vxMoveReportsToolPathMapper m_reports;
};

} // namespace cadcam
