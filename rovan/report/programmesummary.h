#pragma once

#include <rovan/report/vxRovanSimulationReport.h>

namespace opCollection
{
class vxRovanOperationListImpl;
}
class vxRovanDynamicMoveInfo;
class vxRovanSimulationMovesCache;

namespace rovan::report
{

/// What a programme says itself, before anybody simulates it. Times are in seconds.
struct ProgrammeSummary
{
    std::map<unsigned int, vxRovanSimulationReport::toolInfo> tools; ///< by numbers from 1, as they are first used
    std::map<unsigned int, vxRovanSimulationReport::operationInfo> operations;

    // Of all operations

    double length = 0;
    double feedLength = 0;
    double rapidLength = 0;
    double cuttingTime = 0;
    double dwellTime = 0;
    double toolChangingTime = 0;
    double workingTime = 0;
    double movingTime = 0;
    double endTime = 0;
};

/// @param programme has operations
/// @param times null when the moves have no usable ones
/// @param units of the programme, which its tools may not share
[[nodiscard]] ProgrammeSummary Summarize(const opCollection::vxRovanOperationListImpl& programme,
                                         const vxRovanDynamicMoveInfo* times,
                                         const vxRovanSimulationMovesCache& lengths,
                                         measures::vxUnitsFactory::Units units);

} // namespace rovan::report
