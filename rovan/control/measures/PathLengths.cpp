#include <rovan/control/measures/PathLengths.h>

#include <rovan/control/SteppedSimulation.h>
#include <rovan/control/measures/partialmoves.h>
#include <rovan/control/measures/shortways.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <misc/numbers/angles.h>

#include <cmath>
#include <numbers>

namespace
{

using Point = cadcam::vxTPoint3d<float>;
using Matrix = cadcam::vxMatrix<float, 4, 4>;
using opCollection::MovePlace;
using Operation = opCollection::vxRovanCoreOperation;
using ToolJobs = vxRovanCADCAMInputOperation::ToolJobs;

/// Up to which a tool or its direction has not moved, in the unit of length.
constexpr float NoMotion = 1e-6F;

/// In which a move is followed: enough for hundreds of turns.
constexpr int MostSteps = 100'000;

/// Where the tools stand as seen from what they work on, and where they point in the machine.
struct Sample
{
    std::vector<Point> tools;
    std::vector<Point> directions;
    std::vector<float> values; ///< of the axes
};

float GetLargestDistance(const std::vector<Point>& from, const std::vector<Point>& to)
{
    float largest = 0;
    for (std::size_t i = 0; i < to.size(); ++i)
        largest = std::max(largest, GetLength(to[i] - from[i]));
    return largest;
}

double GetLargestAngle(const std::vector<Point>& from, const std::vector<Point>& to)
{
    double largest = 0;
    for (std::size_t i = 0; i < to.size(); ++i)
        largest = std::max(largest, misc::SafeAcos(double(Dot(from[i], to[i]))));
    return largest * misc::DegreesPerRadian;
}

/// The point as an object with this place sees it.
Point LookFrom(const Matrix& place, const Point& point)
{
    const Point way = point - place.GetTranslation();
    return {place[0] * way.x + place[4] * way.y + place[8] * way.z,
            place[1] * way.x + place[5] * way.y + place[9] * way.z,
            place[2] * way.x + place[6] * way.y + place[10] * way.z};
}

/// Measures the moves of one operation, for which the machine is equipped.
class OperationPath
{
public:
    OperationPath(SteppedSimulation& simulation, Operation& operation, const ToolJobs& jobs)
        : m_simulation(simulation),
          m_operation(operation),
          m_processor(simulation.GetKinematicsProcessor()),
          m_axisNames(opCollection::vxRovanOperationAxisCache::GetAxisNames(operation)),
          m_rotaryAxes(
              simulation.GetAxisCache().GetRotaryAxisIndices(operation, operation, simulation.GetMachineDefinition())),
          m_largestAngle(
              simulation.GetCollisionDetectionParameters().GetInterpolatedCheckingParameters().GetMaxAngleChange())
    {
        m_processor.ClearKinematicLines();
        for (const auto& job : jobs)
        {
            m_processor.AddKinematicLine(job.toolName);
            m_processor.AddKinematicLine(job.objectName);
            m_followed.push_back(
                {m_processor.GetObjectTransform(job.toolName), m_processor.GetObjectTransform(job.objectName)});
        }
        m_processor.SetUseKinematicLines(true);
    }
    OperationPath(const OperationPath&) = delete;
    OperationPath& operator=(const OperationPath&) = delete;
    ~OperationPath()
    {
        m_processor.SetUseKinematicLines(false);
        m_processor.ClearKinematicLines();
    }

    /// The first move only leads to the start of the operation, and has no length.
    void Measure(PathLengths& lengths)
    {
        opCollection::CoreMoves& moves = m_operation.moves;
        const std::uint32_t first = moves.front().GetNciNr();
        double end = lengths.ends[first - 1];
        lengths.ends[first] = end;
        Sample before;
        Sample after;
        std::vector<float> way;
        MovePlace previous = {&m_operation, moves.begin()};
        Take(moves.front().GetAxisValues(), before);
        for (std::size_t index = 1; index < moves.size(); ++index)
        {
            const std::span<const float> values = moves[index].GetAxisValues();
            if (!values.empty()) // else the machine stands still
            {
                Take(values, after);
                const MovePlace next = {&m_operation, moves.GetPosition(index)};
                TakeWay(before.values, *next.move, way);
                end += GetWayLength(previous, next, before, after, way);
                lengths.angles[first + index] = static_cast<float>(
                    std::max(GetLargestAngle(before.directions, after.directions), double(GetLargestRotation(way))));
                std::swap(before, after);
                previous = next;
            }
            lengths.ends[first + index] = end;
        }
    }

private:
    /// Where the objects of a job stand now, as the processor has it.
    struct Followed
    {
        const Matrix& tool;
        const Matrix& object;
    };

    // There may be millions of moves, so these two fill what has its memory already.

    void Take(std::span<const float> values, Sample& sample)
    {
        sample.values.assign(values.begin(), values.end());
        sample.tools.clear();
        sample.directions.clear();
        if (m_followed.empty() || values.empty())
            return;
        m_processor.ApplyAllAxesValues(m_axisNames, values, true);
        for (const auto& [tool, object] : m_followed)
        {
            sample.tools.push_back(LookFrom(object, tool.GetTranslation()));
            sample.directions.emplace_back(tool[2], tool[6], tool[10]);
        }
    }

    /// By how much each axis changes.
    void TakeWay(const std::vector<float>& before, const opCollection::vxRovanCoreMove& move,
                 std::vector<float>& way) const
    {
        const std::span<const float> values = move.GetAxisValues();
        way.resize(std::min(before.size(), values.size()));
        for (std::size_t axis = 0; axis < way.size(); ++axis)
            way[axis] = values[axis] - before[axis];
        for (const std::size_t axis : FindShortWayAxes(m_simulation, m_operation, move, before))
            way[axis] = static_cast<float>(GetShortWay(before[axis], values[axis]));
    }

    [[nodiscard]] float GetLargestRotation(const std::vector<float>& way) const
    {
        float largest = 0;
        for (const std::size_t axis : m_rotaryAxes)
            if (axis < way.size())
                largest = std::max(largest, std::abs(way[axis]));
        return largest;
    }

    /// In how many steps an arc is followed; 1 for what goes straight.
    [[nodiscard]] double CountArcSteps(const MovePlace& previous, const MovePlace& next, const Sample& before,
                                       const Sample& after)
    {
        constexpr double LargestStep = std::numbers::pi / 12;
        if (next.move->GetExtendedAttributes().empty()) // as most of millions
            return 1;
        Sample middle;
        Take(BuildPartialMove(m_simulation, previous, next, 0.5)->GetAxisValues(), middle);
        double angle = 0;
        for (std::size_t i = 0; i < middle.tools.size(); ++i)
        {
            const double height = GetLength(middle.tools[i] - 0.5F * (before.tools[i] + after.tools[i]));
            if (height > NoMotion)
                angle =
                    std::max(angle, 4 * std::atan2(2 * height, double(GetLength(after.tools[i] - before.tools[i]))));
        }
        return std::ceil(angle / LargestStep);
    }

    /// A tool that turns with an axis or follows an arc goes round, so its way is followed in small steps.
    [[nodiscard]] double GetWayLength(const MovePlace& previous, const MovePlace& next, const Sample& before,
                                      const Sample& after, const std::vector<float>& way)
    {
        if (m_followed.empty())
            return GetStepLength(before, after, way, 1);
        const double turns = std::ceil(GetLargestRotation(way) / m_largestAngle);
        const int steps = static_cast<int>(
            std::clamp(std::max(turns, CountArcSteps(previous, next, before, after)), 1.0, double(MostSteps)));
        double length = 0;
        Sample from = before;
        Sample to;
        for (int step = 1; step < steps; ++step)
        {
            Take(BuildPartialMove(m_simulation, previous, next, double(step) / steps)->GetAxisValues(), to);
            length += GetStepLength(from, to, way, steps);
            std::swap(from, to);
        }
        return length + GetStepLength(from, after, way, steps);
    }

    /// @param steps into how many equal ones the way is cut, of which this is one
    [[nodiscard]] double GetStepLength(const Sample& from, const Sample& to, const std::vector<float>& way,
                                       int steps) const
    {
        if (const float distance = GetLargestDistance(from.tools, to.tools); distance > NoMotion)
            return distance;
        if (const float distance = GetLargestDistance(from.directions, to.directions); distance > NoMotion)
            return distance;
        double largest = GetLargestRotation(way) / m_largestAngle;
        for (std::size_t axis = 0; axis < way.size(); ++axis)
            if (std::ranges::find(m_rotaryAxes, axis) == m_rotaryAxes.end())
                largest = std::max(largest, double(std::abs(way[axis])));
        return largest / steps;
    }

    SteppedSimulation& m_simulation;
    Operation& m_operation;
    std::vector<Followed> m_followed;
    rovan::vxMachineKinematicsProcessor& m_processor;
    const std::vector<misc::vxstring> m_axisNames;
    const opCollection::vxRovanOperationAxisCache::Indices m_rotaryAxes;
    const double m_largestAngle; ///< of a rotary axis between two samples
};

/// The tools that are followed in the operation. A job without an object has nothing to look from.
ToolJobs GetFollowedJobs(const SteppedSimulation& simulation, const Operation& operation,
                         const opCollection::vxRovanOperationListImpl& programme)
{
    ToolJobs jobs = operation.toolJobs;
    if (vxRovanToolAssociation::HasNoToolJobs(programme))
        jobs = {vxRovanToolAssociation::ComputeToolJob(operation, programme, simulation.GetMachineDefinition())};
    std::erase_if(jobs, [](const auto& job) { return job.toolName.empty() || job.objectName.empty(); });
    return jobs;
}

} // namespace

PathLengths MeasurePathLengths(SteppedSimulation& simulation)
{
    const auto programme = simulation.GetProgramme();
    PathLengths lengths;
    lengths.ends.Resize(programme->GetTotalMoveEntryCount() + std::size_t(1));
    lengths.angles.Resize(lengths.ends.size());
    simulation.GetWalk().MakeDetour(
        [&]
        {
            for (const auto& operation : programme->GetOperations())
            {
                simulation.GetWalk().SetCurrentOperation(*operation, false);
                OperationPath(simulation, *operation, GetFollowedJobs(simulation, *operation, *programme))
                    .Measure(lengths);
            }
        });
    return lengths;
}
