#include <rovan/verification/stock/DeviationReports.h>

#include <rovan/machine/model/vxRovanMachDef.h>

#include <cmath>
#include <map>

namespace rovan
{

namespace
{

/// A move is cut in as many pieces as the simulation takes steps. Only its worst place counts.
std::vector<DeviationRecord> JoinByMove(const std::vector<DeviationRecord>& records)
{
    std::vector<DeviationRecord> joined;
    std::map<std::pair<std::int32_t, std::uint32_t>, std::size_t> places; // by move and tool
    for (const DeviationRecord& record : records)
    {
        const auto [place, isNew] = places.try_emplace({record.move, record.toolNumber}, joined.size());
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
    for (const DeviationRecord& record : JoinByMove(records))
    {
        if (record.move == DeviationRecord::NeverCut && !tellsOfUncut)
            continue;
        vxRovanDeviation& item = report.items.emplace_back(Describe(record));
        if (!hasChunks)
            item.chunkIndex = vxRovanDeviation::None;
        if (++count == kind.maxCount)
            break;
    }
    report.isFilled = true;
}

vxRovanDeviation DeviationReports::Describe(const DeviationRecord& record) const
{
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
