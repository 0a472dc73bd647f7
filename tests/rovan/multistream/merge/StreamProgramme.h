/*
 * Builds small programmes in memory from plain numbers, so that a test can state times and axis
 * values directly. MakeStreamOperation makes one operation from a list of timed moves, and
 * MakeStreamProgramme joins such operations with the streams and markers that refer to them by
 * number.
 */
#pragma once

#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <misc/core/numbertext.h>

#include <vector>

/// Programmes of several streams for tests. Operations have the axes that they are given; streams are numbered from 1.
namespace tests
{

struct TimedMove
{
    float time;                ///< in seconds
    std::vector<float> values; ///< one for each axis
};

inline vxRovanCADCAMInputOperation MakeStreamOperation(std::int32_t number, const std::vector<misc::vxstring>& axes,
                                                       const std::vector<TimedMove>& moves)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const auto& [time, values] : moves)
    {
        // Sized by the values, which must be as many as the axes and in the same order, because a
        // value belongs to its axis only by its index.
        vxEnrichedPostedMove move(values.size());
        for (std::size_t axis = 0; axis < values.size(); ++axis)
            move.SetAxisValue(axis, values[axis]);
        move.SetTime(time);
        toolpath->push_back(move);
    }
    return {{}, axes, {}, {}, toolpath, misc::ToString(number), number};
}

inline vxRovanOperationsProgramme
MakeStreamProgramme(const vxRovanOperationsProgramme::Operations& operations,
                    const vxRovanOperationsSynchronizationData::Streams& streams,
                    const vxRovanOperationsSynchronizationData::StreamsSyncMarkers& markers = {},
                    const vxRovanOperationsSynchronizationData::SpindleSyncInfos& spindles = {})
{
    vxRovanOperationsProgramme programme(operations);
    programme.SetSynchronizationData(
        misc::MakeAutoPointer<vxRovanOperationsSynchronizationData>(streams, markers, spindles));
    return programme;
}

} // namespace tests
