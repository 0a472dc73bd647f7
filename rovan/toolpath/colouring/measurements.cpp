#include <rovan/toolpath/colouring/measurements.h>

#include <rovan/operations/store/vxRovanCoreOperation.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/messages/codes.h>
#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{
namespace
{

/// Follows an axis through a programme.
class AxisFollower
{
public:
    explicit AxisFollower(const misc::vxstring& name) : m_name(name) {}

    [[nodiscard]] std::vector<float> Follow(const opCollection::vxRovanCoreOperation& operation)
    {
        std::vector<float> values(operation.moves.size(), m_value);
        if (const std::optional<std::size_t> index = operation.axisNames.Find(m_name))
            std::ranges::transform(
                operation.moves, values.begin(), [&](const auto& move) { return m_value = GetValue(move, *index); });
        return values;
    }

    void Skip(const opCollection::vxRovanCoreOperation& operation)
    {
        const std::optional<std::size_t> index = operation.axisNames.Find(m_name);
        if (index && !operation.moves.empty())
            m_value = GetValue(operation.moves.back(), *index);
    }

private:
    [[nodiscard]] float GetValue(const opCollection::vxRovanCoreMove& move, std::size_t index) const
    {
        const std::span<const float> values = move.GetAxisValues();
        if (values.empty())
            return m_value;
        if (index >= values.size())
            throw vxRovanToolpathExceptionHandler(codes::AxisNotInMoves,
                                                  u"Current operation's moves does not contain this axis!");
        return values[index];
    }

    const misc::vxstring& m_name;
    float m_value = 0;
};

} // namespace

float GetAngle(const Direction& from, const Direction& to)
{
    // The arc cosine of a product close to 1 would be wrong by hundredths of a degree.
    return std::atan2(GetLength(Cross(from, to)), Dot(from, to)) * static_cast<float>(misc::DegreesPerRadian);
}

std::optional<Direction> GetWay(const ColouredOperation& operation, std::size_t segment)
{
    const auto& points = operation.GetPoints();
    const Direction way = points[segment + 1] - points[segment];
    const float shortest = operation.shortestMove;
    return GetSquaredLength(way) > shortest * shortest ? std::optional(way) : std::nullopt;
}

float GetLengthOfWay(const ColouredOperation& operation, std::size_t segment)
{
    const std::optional<Direction> way = GetWay(operation, segment);
    return way ? GetLength(*way) : 0;
}

Measurements MeasureTurns(const ColouredOperation& operation)
{
    Measurements turns(operation.GetSegmentCount(), Nothing);
    std::optional<Direction> last;
    for (std::size_t segment = 0; segment < turns.size(); ++segment)
        if (const std::optional<Direction> way = GetWay(operation, segment))
        {
            turns[segment] = last ? GetAngle(*last, *way) : 0;
            last = way;
        }
    return turns;
}

std::vector<std::vector<float>> SampleAxis(const ColouringJob& job, std::size_t axis)
{
    std::vector<std::vector<float>> samples;
    for (const ColouredToolpath& toolpath : job.toolpaths)
    {
        AxisFollower follower(job.situation.rotaryAxes[axis]);
        for (const RecordedOperation& recorded : toolpath.recording.operations)
            if (HasPoints(recorded))
                samples.push_back(follower.Follow(*recorded.operation));
            else
                follower.Skip(*recorded.operation);
    }
    return samples;
}

} // namespace tpgraphic
