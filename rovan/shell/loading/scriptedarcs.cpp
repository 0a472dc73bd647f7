/*
 * Keeps arcs in line with moves that scripts shift. A ScriptedArcs is made before the scripts run
 * and notes the axis values at both ends of each arc. Follow comes after them, works out with Ways
 * how far the tool's tip has gone at each end, and moves the centre by that much if both ends
 * agree. Arcs are remembered by operation and index, so no moves may be inserted or removed in
 * between.
 */
#include <rovan/shell/loading/scriptedarcs.h>

#include <rovan/machine/model/mkdGeometry.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/shell/motion/vxRovanRTCPProcessor.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>
#include <cadcam/values/vectors.h>

#include <algorithm>

namespace shell
{
namespace
{

using Point = vxRovanRTCPProcessor::Point;
using Matrix = rovan::mkdKinematicObject::Matrix;

// A span only refers to the values of the move, which the scripts are about to change.
std::vector<float> CopyValues(std::span<const float> values)
{
    return {values.begin(), values.end()};
}

/// What the tool goes along in an operation. There is none where tool or part are mounted later.
class Ways
{
public:
    // When the preparation fails, m_tip stays empty, and FindShift then leaves the arcs of this
    // operation where they are.
    Ways(const rovan::vxRovanMachDef& machine, const Programme& programme, const Programme::Operation& operation)
    {
        try
        {
            Prepare(machine, programme, operation);
        }
        catch (const misc::vxException&)
        {
            m_tip.reset(); // whoever mounts them tells what is wrong
        }
    }

    /// @returns how far the arc has to go, in its own coordinates; nothing when it is to stay
    [[nodiscard]] std::optional<vxArcAttribute::Point>
    FindShift(const vxArcAttribute& arc, const std::vector<float>& start, const std::vector<float>& end,
              std::span<const float> newStart, std::span<const float> newEnd) const
    {
        constexpr double Rounding = 1e-3; // of axis values, which are floats
        constexpr double MostGrowth = 0.02;
        if (!m_tip)
            return {};
        const Point first = m_tip->GetToolPoint(start);
        const Point last = m_tip->GetToolPoint(end);
        const Point shift = m_tip->GetToolPoint(newStart) - first;
        const Point other = m_tip->GetToolPoint(newEnd) - last;
        // Both ends must have gone the same way: shifts of (5, 0, 0) and (5, 0, 0) move the arc,
        // but (5, 0, 0) and (5, 1, 0) don't, as no single shift fits both. A shift below the
        // rounding counts as none.
        if (GetLength(shift) < Rounding || GetLength(other - shift) > Rounding)
            return {};
        // Tool points are relative to the part, but the arc lies where the part is at rest. So
        // centre and axis are brought to the part for the comparison, and the shift is taken back
        // the other way at the end.
        const Matrix toPart = m_partAtRest.GetInverse();
        vxArcAttribute::Point centre = arc.GetCenter();
        centre.Transform(toPart);
        vxArcAttribute::Point axis = arc.GetAxis();
        axis.Transform(toPart, true);
        // The distance from the arc's axis, not from its centre: with the centre at the origin and
        // the axis (0, 0, 1), the place (3, 4, 7) gives (-4, 3, 0) and so 5. Height along the axis
        // doesn't matter, so a helix fits as well.
        const auto getRadius = [&](const Point& place)
        { return GetLength(Cross(cadcam::GetNormalized(Point(axis)), place - Point(centre))); };
        // An arc that fits its ends is equally far from both. At a radius of 10 they may differ by
        // 0.2; beyond that the arc isn't where the host has its ends, and it stays.
        if (std::abs(getRadius(last) - getRadius(first)) > MostGrowth * getRadius(first))
            return {};
        vxArcAttribute::Point way(shift);
        way.Transform(m_partAtRest, true);
        return way;
    }

private:
    void Prepare(const rovan::vxRovanMachDef& machine, const Programme& programme,
                 const Programme::Operation& operation)
    {
        // Works on a clone, so that placing things here leaves the given machine as it is.
        m_machine.SetMachineDefinition(*machine.Clone(false));
        const rovan::vxNameMap& objects = m_machine.GetObjectMap();
        for (const auto& [name, matrix] : operation.transforms)
            if (const auto found = objects.find(name);
                found != objects.end() &&
                dynamic_cast<const rovan::mkdCoordinateTransform*>(found->second.position->GetValue().Get()) != nullptr)
                m_machine.SetCoordinateTransformMatrix(name, matrix);

        const auto job = vxRovanToolAssociation::GetToolJob(operation, *programme.operations, machine);
        // The part is the job's workpiece, else its object, else what FindWork finds. The tool is
        // that of the job, else the first of the operation. If the machine lacks either, m_tip
        // stays empty.
        vxRovanRTCPProcessor::Ends ends{job.toolName, job.workpieceName.empty() ? job.objectName : job.workpieceName};
        if (ends.tool.empty() && !operation.tools.empty())
            ends.tool = operation.tools.front().name;
        if (ends.workpiece.empty())
            ends.workpiece = rovan::vxRovanMachDefHelper::FindWork(objects);
        if (!objects.contains(ends.tool) || !objects.contains(ends.workpiece))
            return;
        using SpindleMode = vxRovanOperationDefines::TurningSpindleMode;
        // One spindle that turns is enough.
        ends.isTurning = std::ranges::any_of(
            operation.stockSpindles,
            [](const auto& spindle)
            { return spindle.GetMode() != SpindleMode::NotTurning && spindle.GetMode() != SpindleMode::Undefined; });
        m_tip.emplace(m_machine, opCollection::vxRovanOperationAxisCache::GetAxisNames(operation), ends);
        // Must follow the loop that sets the transforms, since it reads their current matrices.
        m_partAtRest = GetPlaceAtRest(ends.workpiece);
    }

    /// While all axes that carry it are at 0: there the arcs of hosts lie.
    [[nodiscard]] Matrix GetPlaceAtRest(const misc::vxstring& part) const
    {
        Matrix place;
        for (const auto& carrier : m_machine.GetKinematicChain(part))
            if (const auto transform = misc::DynamicPointerCast<const rovan::mkdCoordinateTransform>(carrier);
                transform && !rovan::vxRovanMachDefHelper::IsAxis(*transform))
                place = Matrix::MultiplyAffine(transform->GetCurrentMatrix(), place);
        return place;
    }

    rovan::vxMachineKinematicsProcessor m_machine{true};
    std::optional<vxRovanRTCPProcessor> m_tip;
    Matrix m_partAtRest;
};

} // namespace

ScriptedArcs::ScriptedArcs(const rovan::vxRovanMachDef& machine, const Programme& programme)
    : m_machine(machine), m_programme(programme)
{
    // An arc begins where the move before it ends, so the first move of an operation has no start
    // to note and is left out.
    for (const auto& operation : programme.operations->GetOperations())
        for (std::size_t move = 1; move < operation->moves.size(); ++move)
        {
            const auto& attributes = operation->moves[move].GetExtendedAttributes();
            if (!attributes.empty() && vxArcAttributeRetriever(attributes).GetArcAttribute())
                m_arcs.push_back({&*operation,
                                  move,
                                  CopyValues(operation->moves[move - 1].GetAxisValues()),
                                  CopyValues(operation->moves[move].GetAxisValues())});
        }
}

// Both ends must differ from what was noted. If only one has changed, the arc can't have been
// shifted as a whole.
bool ScriptedArcs::HasChanged(const Arc& arc)
{
    const auto& moves = arc.operation->moves;
    return !std::ranges::equal(arc.start, moves[arc.move - 1].GetAxisValues()) &&
           !std::ranges::equal(arc.end, moves[arc.move].GetAxisValues());
}

void ScriptedArcs::Follow() const
{
    const Operation* operation = nullptr;
    std::optional<Ways> ways;
    for (const Arc& arc : m_arcs)
    {
        if (!HasChanged(arc))
            continue;
        // Preparing Ways clones the machine, so it is done once per operation. That works because
        // the arcs are noted operation by operation. The pointer is null at first, so the first
        // changed arc always fills ways before it is used.
        if (std::exchange(operation, arc.operation) != arc.operation)
            ways.emplace(m_machine, m_programme, *arc.operation);
        Programme::Move& move = arc.operation->moves[arc.move];
        auto attributes = move.GetExtendedAttributes();
        // An axis of no length has no direction to measure a radius from, so such arcs are passed
        // over.
        for (auto& attribute : attributes)
            if (const auto* const posted = dynamic_cast<const vxArcAttribute*>(attribute.Get());
                posted != nullptr && GetLength(posted->GetAxis()) > 0)
                if (const auto shift = ways->FindShift(*posted,
                                                       arc.start,
                                                       arc.end,
                                                       arc.operation->moves[arc.move - 1].GetAxisValues(),
                                                       move.GetAxisValues()))
                {
                    const auto moved = misc::MakeAutoPointer<vxArcAttribute>(*posted); // the host keeps its own
                    moved->SetCenter(posted->GetCenter() + *shift);
                    attribute = moved;
                }
        move.SetAttributes(attributes);
    }
}

} // namespace shell
