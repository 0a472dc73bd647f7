#include <post/toolpaths/finishing.h>

#include <post/kinematics/machinepoints.h>
#include <post/toolpaths/insertsteps.h>
#include <post/toolpaths/retracts.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

bool StandsStill(const PostedStep& previous, const PostedStep& step) noexcept
{
    const auto isSame = [](double left, double right) { return std::abs(left - right) <= cadcam::Rounding; };
    const auto& from = previous.GetPoint();
    const auto& to = step.GetPoint();
    return std::ranges::equal(previous.GetAngles(), step.GetAngles(), isSame) && isSame(from.x, to.x) &&
           isSame(from.y, to.y) && isSame(from.z, to.z);
}

/// Whether both are needed, although no axis moves: an arc that ends where it starts goes all the way round.
bool AreOnArc(const PostedStep& previous, const PostedStep& step)
{
    const auto& first = previous.GetHelixFitInfo();
    const auto& last = step.GetHelixFitInfo();
    return first && last && !(first->place == vxHelixFitInfo::FirstMove && last->place == vxHelixFitInfo::LastMove);
}

} // namespace

void UnwindAngles(PostedSteps& steps)
{
    std::array<std::int32_t, 3> turns{};
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        const auto previous = std::as_const(steps[index - 1]).GetAngles();
        const auto angles = steps[index].GetAngles();
        for (std::size_t axis = 0; axis < angles.size(); ++axis)
        {
            turns[axis] += misc::GetTurnsToNearest(previous[axis], angles[axis] + 360.0 * turns[axis]);
            angles[axis] += 360.0 * turns[axis];
        }
    }
}

void RetractAtLargeTurns(PostedSteps& steps, const PoseSolver& solver)
{
    InsertSteps(steps,
                [&](const PostedStep& previous, const PostedStep& step, PostedSteps& inserted)
                {
                    if (step.IsRapid() || GetLargestTurn(previous, step) <= solver.GetParameters().angleChangeLimit)
                        return;
                    inserted.push_back(MakeRetract(previous, step, vxPostedMove::Retract, solver));
                    inserted.push_back(MakeRetract(step, step, vxPostedMove::ConnectionInClearanceArea, solver));
                });
}

void AttachArcs(PostedSteps& steps, const SourceMoves& sources, const PoseSolver& solver)
{
    const PostingSetup& setup = solver.GetSetup();
    auto step = steps.begin();
    for (const SourceArc& arc : sources.arcs)
    {
        const auto isBefore = [&arc](const PostedStep& other) { return other.GetSource() < arc.first; };
        step = std::ranges::find_if(
            step, steps.end(), [&](const PostedStep& other) { return !isBefore(other) && !other.IsInserted(); });
        if (step == steps.end())
            return;
        vxHelixFitInfo info = arc.info;
        info.machineCentre = vxMachDefUtils::GetMachinePoint(
            solver.GetMachine(), setup.offset, setup.toolLength, info.centre, std::as_const(*step).GetAngles());
        const auto attach = [&](vxHelixFitInfo::Place place)
        {
            info.place = place;
            return misc::MakeAutoPointer<const vxHelixFitInfo>(info);
        };
        const auto first = attach(vxHelixFitInfo::FirstMove);
        const auto inner = attach(vxHelixFitInfo::InnerMove);
        const auto last = attach(vxHelixFitInfo::LastMove);
        for (; step != steps.end() && step->GetSource() <= arc.last; ++step)
            step->SetHelixFitInfo(step->IsInserted()               ? inner
                                  : step->GetSource() == arc.last  ? last
                                  : step->GetSource() == arc.first ? first
                                                                   : inner);
    }
}

double ApplyAngleMode(double angle, PostingSetup::AngleMode mode) noexcept
{
    if (mode == PostingSetup::AngleMode::From0To360)
        misc::NormalizeAngle360(angle);
    else if (mode == PostingSetup::AngleMode::From180To180)
        misc::NormalizeAngle180(angle);
    return angle;
}

void ApplyAngleModes(PostedSteps& steps, const PostingSetup& setup)
{
    if (std::ranges::all_of(setup.angleModes, [](auto mode) { return mode == PostingSetup::AngleMode::AsComputed; }))
        return;
    for (PostedStep& step : steps)
        for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
            step.GetAngles()[axis] = ApplyAngleMode(step.GetAngles()[axis], setup.angleModes[axis]);
}

void RemoveDuplicates(PostedSteps& steps)
{
    if (steps.empty())
        return;
    auto kept = steps.begin();
    for (auto step = kept + 1; step != steps.end(); ++step)
        if (!StandsStill(*kept, *step) || AreOnArc(*kept, *step))
            if (++kept != step)
                *kept = std::move(*step);
    steps.erase(kept + 1, steps.end());
}

} // namespace post
