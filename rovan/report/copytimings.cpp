/*
 * Copies the calls and times of cutting, collision checks and operation changes, with the number
 * of simulated cuts, one by one; the report's other timings, such as those of loading, aren't
 * touched here.
 */
#include <rovan/report/copytimings.h>

#include <rovan/control/vxRovanSimulationTimings.h>
#include <rovan/report/vxRovanSimulationReport.h>

void rovan::report::CopyTimings(const vxRovanSimulationTimings& timings, vxRovanSimulationReport& report)
{
    report.SetCuttingCallCount(timings.GetCuttingCallCount());
    report.SetCuttingTime(timings.GetCuttingTime());
    report.SetNumberOfSimulatedCuts(timings.GetNumberOfSimulatedCuts());
    report.SetCollCheckCallCount(timings.GetCollCheckCallCount());
    report.SetCollCheckTime(timings.GetCollCheckTime());
    report.SetOpChangeCallCount(timings.GetOpChangeCallCount());
    report.SetOpChangeTime(timings.GetOpChangeTime());
}
