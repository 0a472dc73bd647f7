/*
 * Turns the report of deviations into one finding for each operation that has cut into the part.
 * The places are first grouped by the index of their operation, so the findings come in the order
 * of the operations. Then the deepest place of each group gives the text, and its block number
 * leads to the move.
 */
#include "Gouges.h"

#include <rovan/notify/vxRovanDeviationReport.h>

#include <cmath>
#include <map>
#include <sstream>
#include <utility>

std::vector<Gouge> ListGouges(vxRovanFacade& simulation, const vxRovanDeviationReport& report)
{
    std::map<std::size_t, std::vector<vxRovanDeviation>> operations; // by their index, the deepest place first
    for (const vxRovanDeviation& place : report.items)
    {
        if (place.nciNumber == vxRovanDeviation::None) // cut by another job
            continue;
        auto& places =
            operations[simulation.GetOperations().GetOperationIndex(static_cast<std::uint32_t>(place.nciNumber))];
        places.push_back(place);
        // Deeper cuts have smaller, negative sizes. With -0.1, -0.3 and -0.2 the second is swapped
        // to the front and the third stays behind it; just the front is kept in order.
        if (place.size < places.front().size)
            std::swap(places.front(), places.back());
    }

    const bool isMetric = simulation.GetCurrentMachineDefinitionUnits() == measures::vxUnitsFactory::Metric;
    std::vector<Gouge> gouges;
    for (const auto& [index, places] : operations)
    {
        const vxRovanDeviation& deepest = places.front();
        std::ostringstream text;
        text.precision(2);
        text << std::fixed << "tool " << deepest.toolNumber << " cuts " << std::abs(deepest.size)
             << (isMetric ? " mm" : " in") << " into the part";
        if (places.size() > 1)
            text << ", the deepest of " << places.size() << " such moves";
        // The current place merely gives the iterators a start. The call below gets both to set
        // them to the deepest cut.
        Gouge& gouge = gouges.emplace_back(
            simulation.GetCurrentOperation(), simulation.GetCurrentMove(), places.size(), text.str());
        simulation.GetOperations().GetMoveByBlockNumber(
            static_cast<std::uint32_t>(deepest.blockNumber), gouge.operation, gouge.move);
    }
    return gouges;
}
