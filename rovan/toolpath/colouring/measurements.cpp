/*
 * Measures angles, ways and rotary axis values for the colourings. GetWay feeds GetAngle, while
 * SampleAxis reads the moves of the recorded operations instead of their points.
 */
#include <rovan/toolpath/colouring/measurements.h>

#include <rovan/operations/store/vxRovanCoreOperation.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/messages/codes.h>
#include <misc/numbers/angles.h>

#include <cmath>

namespace tpgraphic
{

float GetAngle(const Direction& from, const Direction& to)
{
    if (from == Direction() || to == Direction())
        return 0;
    // The arc cosine of a product close to 1 would be wrong by hundredths of a degree.
    return std::atan2(GetLength(Cross(from, to)), Dot(from, to)) * static_cast<float>(misc::DegreesPerRadian);
}

Direction GetWay(const ColouredOperation& operation, std::size_t segment)
{
    // The segment has to be below the last point's index.
    return operation.GetPoints()[segment + 1] - operation.GetPoints()[segment];
}

std::vector<std::vector<float>> SampleAxis(const ColouringJob& job, std::size_t axis)
{
    std::vector<std::vector<float>> samples;
    for (const ColouredOperation& operation : job.operations)
    {
        const opCollection::vxRovanCoreOperation& core = *operation.recorded.operation;
        const std::optional<std::size_t> index = core.axisNames.Find(job.situation.rotaryAxes[axis]);
        // Added even for an operation without the axis, so that samples and operations keep the
        // same indices.
        std::vector<float>& values = samples.emplace_back();
        for (const opCollection::vxRovanCoreMove& move : core.moves)
        {
            const std::span<const float> all = move.GetAxisValues();
            if (index && !all.empty() && *index >= all.size())
                throw vxRovanToolpathExceptionHandler(codes::AxisNotInMoves,
                                                      u"Current operation's moves does not contain this axis!");
            const float before = values.empty() ? 0 : values.back();
            // A move without values repeats the one before, or 0 at the start: 10, none, 30
            // becomes 10, 10, 30. Each move thus adds exactly one value.
            values.push_back(!index || all.empty() ? before : all[*index]);
        }
    }
    return samples;
}

} // namespace tpgraphic
