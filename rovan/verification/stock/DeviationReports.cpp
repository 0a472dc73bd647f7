/*
 * Turns the deviations that the verifier finds in one stock into entries of a report. Gouges and
 * excesses go the same way: the thresholds are set, the records fetched, and Append joins those of
 * one block and tool, leaves out uncut places unless they are wanted, and stops at the maximum of
 * that kind. Describe then gives each remaining record its place on the machine and, where the
 * programme has the move, its block and comment.
 */
#include <rovan/verification/stock/DeviationReports.h>

#include <rovan/machine/model/vxRovanMachDef.h>

#include <cmath>
#include <map>

namespace rovan
{

namespace
{

/// Of an arc that is posted in pieces, as of each move, only the worst place counts.
std::vector<DeviationRecord> JoinByMove(const opCollection::vxRovanOperationListImpl& programme,
                                        const std::vector<DeviationRecord>& records)
{
    const auto getBlock = [&](std::uint32_t move) -> std::int64_t
    {
        // Move 7 of the job before becomes -7, which keeps such moves apart from each other and
        // from blocks with positive numbers.
        if (programme.GetOperationByNci(move) == nullptr) // the job before has cut it
            return -std::int64_t{move};
        return programme.GetMoveByNciNumber(move).move->GetBlockNr();
    };
    std::vector<DeviationRecord> joined;
    std::map<std::pair<std::int64_t, std::uint32_t>, std::size_t> places; // by block and tool
    for (const DeviationRecord& record : records)
    {
        const std::int64_t block = getBlock(static_cast<std::uint32_t>(record.move));
        // The size before push_back is the index that a new record gets. For a known key the map
        // stays as it is and yields the earlier index.
        const auto [place, isNew] = places.try_emplace({block, record.toolNumber}, joined.size());
        // Places that were never cut have no move to be joined by, so each remains. Otherwise the
        // larger size wins whatever its sign: after -0.2, a record of -0.5 for the same block and
        // tool takes over its position in the list.
        if (isNew || record.move == DeviationRecord::NeverCut)
            joined.push_back(record);
        else if (std::abs(record.size) > std::abs(joined[place->second].size))
            joined[place->second] = record;
    }
    return joined;
}

} // namespace

/// The verifier looks for both kinds at once, so what it finds mustn't depend on which was asked for first.
void DeviationReports::TellThresholds() const
{
    m_verifier.SetDeviationOffset(offset);
    // One threshold serves both kinds: 0.1 becomes -0.1 for gouges and 0.1 for excesses.
    m_verifier.SetGougeThreshold(-threshold, -1);
    m_verifier.SetExcessThreshold(threshold, -1);
}

void DeviationReports::AppendGouges(vxRovanDeviationReport& report) const
{
    TellThresholds();
    Append(m_verifier.GetGouges(), gouges, report);
}

void DeviationReports::AppendExcesses(vxRovanDeviationReport& report) const
{
    TellThresholds();
    Append(m_verifier.GetExcesses(), excesses, report);
}

void DeviationReports::Append(const std::vector<DeviationRecord>& records, const Kind& kind,
                              vxRovanDeviationReport& report) const
{
    const bool hasChunks = !records.empty() && m_verifier.GetNumberOfChunks() > 1;
    std::int32_t count = 0;
    for (const DeviationRecord& record : JoinByMove(*m_simulation.GetProgramme(), records))
    {
        // Skipped before the count goes up, so uncut places don't use up the maximum.
        if (record.move == DeviationRecord::NeverCut && !tellsOfUncut)
            continue;
        vxRovanDeviation& item = report.items.emplace_back(Describe(record));
        if (!hasChunks)
            item.chunkIndex = vxRovanDeviation::None;
        // The count is at least 1 here, so a maximum of 0 is never met and all are reported, while
        // 3 ends the loop after the third.
        if (++count == kind.maxCount)
            break;
    }
    // Set even when nothing was found, which tells an empty result from a report that nobody has
    // filled.
    report.isFilled = true;
}

vxRovanDeviation DeviationReports::Describe(const DeviationRecord& record) const
{
    // The verifier measures from the shifted surface, so the offset is added to get back to the
    // part: an offset of 0.5 and a size of 0.2 give 0.7.
    vxRovanDeviation item = {.size = offset + record.size,
                             .position = record.place,
                             .machinePosition = record.place,
                             .nciNumber = record.move,
                             .text = record.comment,
                             .toolNumber = record.toolNumber,
                             .verificationIndex = m_index,
                             .chunkIndex = static_cast<std::int32_t>(record.chunk)};
    item.machinePosition.Transform(m_group.stock->GetTransform());
    item.machinePosition.Transform(m_simulation.GetMachineDefinition().GetViewTransform());
    const auto programme = m_simulation.GetProgramme();
    const auto number = static_cast<std::uint32_t>(record.move);
    // The marker is no move number and mustn't be looked up in the programme. The text stays the
    // one that the verifier has recorded.
    if (record.move == DeviationRecord::NeverCut)
        return item;
    if (programme->GetOperationByNci(number) == nullptr) // the job before has cut it, and the stock was loaded
    {
        item.nciNumber = vxRovanDeviation::None;
        return item;
    }
    const auto place = programme->GetMoveByNciNumber(number);
    item.blockNumber = static_cast<std::int32_t>(place.move->GetBlockNr());
    item.text = place.move->GetComment();
    return item;
}

} // namespace rovan
