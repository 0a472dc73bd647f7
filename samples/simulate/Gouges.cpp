#include "Gouges.h"

#include <rovan/notify/vxRovanDeviationReport.h>

#include <cmath>
#include <sstream>

std::vector<Gouge> ListGouges(vxRovanFacade& simulation, const vxRovanDeviationReport& report)
{
    const bool isMetric = simulation.GetCurrentMachineDefinitionUnits() == measures::vxUnitsFactory::Metric;
    std::vector<Gouge> gouges;
    for (const vxRovanDeviation& place : report.items)
    {
        if (place.blockNumber == vxRovanDeviation::None) // cut by another job
            continue;
        std::ostringstream text;
        text.precision(2);
        text << std::fixed << "tool " << place.toolNumber << " cuts " << std::abs(place.size)
             << (isMetric ? " mm" : " in") << " into the part";
        Gouge& gouge = gouges.emplace_back(simulation.GetCurrentOperation(), simulation.GetCurrentMove(), text.str());
        simulation.GetOperations().GetMoveByBlockNumber(
            static_cast<std::uint32_t>(place.blockNumber), gouge.operation, gouge.move);
    }
    return gouges;
}
