/*
 * Keeps units, markers and reports beside the tree of moves. Markers are found by move, not by
 * place, so one move standing at two places has one set of them.
 */
#include <cadcam/toolpath/vxToolPath.h>

#include <set>

namespace cadcam
{

void vxToolPath::SetUnits(Units units)
{
    // Checked before the assignment, so a refused value leaves the old units.
    if (units != measures::vxUnitsFactory::Metric && units != measures::vxUnitsFactory::Inch)
        throw vxmeasuresException(misc::codes::UnknownUnits);
    m_units = units;
}

void vxToolPath::ReleaseMoves() noexcept
{
    ReleaseParts();
    // The map holds moves as its keys, so they would live on without this.
    m_markers.clear();
    m_reports.Clear();
}

const vxToolPath::Markers& vxToolPath::GetGenericMarkers(const Move& move) const
{
    const auto found = m_markers.find(move);
    if (found == m_markers.end())
        throw misc::vxException(0, u"No generic markers are found for the current position");
    return found->second;
}

std::vector<std::pair<vxToolPath::Move, vxToolPath::Markers>> vxToolPath::CollectGenericMarkers() const
{
    std::vector<std::pair<Move, Markers>> collected;
    if (m_markers.empty())
        return collected;
    std::set<Move> known; // a closed way may end with the move that it began with
    // Walking the toolpath instead of the map gives its order and skips markers whose move is no
    // longer in it.
    for (const Move& move : *this)
        if (const auto found = m_markers.find(move); found != m_markers.end() && known.insert(move).second)
            collected.push_back(*found);
    return collected;
}

} // namespace cadcam
