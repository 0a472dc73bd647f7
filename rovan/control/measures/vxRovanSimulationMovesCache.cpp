/*
 * Keeps the measured lengths and angles of the moves, and adds up feed and rapid lengths for each
 * operation once, at construction.
 */
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>

vxRovanSimulationMovesCache::vxRovanSimulationMovesCache(const opCollection::vxRovanOperationListImpl& programme,
                                                         PathLengths lengths)
    : MoveMeasure(std::move(lengths.ends)), m_angles(std::move(lengths.angles))
{
    m_totals.reserve(programme.size());
    for (const auto& operation : programme.GetOperations())
    {
        // Every operation gets an entry, even one without moves, because the getters look the
        // totals up by operation index.
        Totals& totals = m_totals.emplace_back();
        for (const opCollection::vxRovanCoreMove& move : operation->moves)
            if (!move.IsPhantom())
                (move.IsRapid() ? totals.rapid : totals.feed) += GetMoveLength(move.GetNciNr());
    }
}

double vxRovanSimulationMovesCache::GetOperationLength(const Operation& operation) const
{
    // Unlike the totals, this includes phantom moves but not the first move.
    return At(operation.moves.back().GetNciNr()) - At(operation.moves.front().GetNciNr());
}
