#pragma once

class vxRovanSimulationReport;
class vxRovanSimulationTimings;

namespace rovan::report
{

/// Writes into the report how often the simulation did its costly work, and how long that took.
void CopyTimings(const vxRovanSimulationTimings& timings, vxRovanSimulationReport& report);

} // namespace rovan::report
