/*
 * Brings the steps of a toolpath into the form in which they are given out: angles run on without
 * jumps, the tool is drawn back at large turns, arcs are noted on their steps and repeated steps
 * go. The functions change the list in place, and their order matters. RetractAtLargeTurns and
 * ContinueFrom compare angles as they stand, so ApplyAngleModes, which can bring jumps back in,
 * has to follow them. AttachArcs has to precede RemoveDuplicates, which looks at the arc records
 * before it drops a step.
 */
#include <post/toolpaths/finishing.h>

#include <post/kinematics/machinepoints.h>
#include <post/toolpaths/AngleRange.h>
#include <post/toolpaths/insertedmoves.h>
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
    // Angles count as they stand, so 0 and 360 degrees are different places for an axis.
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

/// What the steps on one arc say of it; they share that.
class ArcRecords
{
public:
    ArcRecords(const SourceArc& arc, const PostedStep& start, const PoseSolver& solver)
    {
        const PostingSetup& setup = solver.GetSetup();
        vxHelixFitInfo info = arc.info;
        // The centre on the machine depends on the angles. Those of the step given as start serve
        // for the whole arc.
        info.machineCentre = vxMachDefUtils::GetMachinePoint(
            solver.GetMachine(), setup.offset, setup.toolLength, info.centre, start.GetAngles());
        for (const auto place : {vxHelixFitInfo::FirstMove, vxHelixFitInfo::InnerMove, vxHelixFitInfo::LastMove})
        {
            // The place is also the index in the array, by which Choose finds the record again.
            info.place = place;
            m_records[place] = misc::MakeAutoPointer<vxHelixFitInfo>(info);
        }
    }

    [[nodiscard]] const misc::vxAutoPointer<const vxHelixFitInfo>& Choose(const SourceArc& arc,
                                                                          const PostedStep& step) const noexcept
    {
        // Inserted steps can name the same source as the first or last move, so they count as
        // inner ones. The last move is tested first: an arc of a single move gets its end, not its
        // start.
        if (!step.IsInserted() && step.GetSource() == arc.last)
            return m_records[vxHelixFitInfo::LastMove];
        const bool isFirst = !step.IsInserted() && step.GetSource() == arc.first;
        return m_records[isFirst ? vxHelixFitInfo::FirstMove : vxHelixFitInfo::InnerMove];
    }

private:
    std::array<misc::vxAutoPointer<const vxHelixFitInfo>, 3> m_records;
};

/// How far a rotary axis may turn to a step in a cut. A table that makes room for the slides changes sides at once, and
/// so do axes that turn over, however small the steps are. With a limit of half a turn or more, axes may turn over.
double GetLimitInCuts(const PostedStep& step, const vxQDLParam& parameters) noexcept
{
    constexpr double Tolerance = 1e-6;
    const bool changesSides = parameters.poleHandling == vxQDLParam::UseRotationAngleAroundPole ||
                              (step.TurnsOver() && parameters.angleChangeLimit < 180);
    // The limit is only ever lowered, and only if the tool can be drawn back. With a longest turn
    // of 5 a limit of 90 becomes 5.000001, so that a turn of just 5 still passes in spite of
    // rounding, while a limit of 3 stays 3.
    return changesSides && CanRetract(parameters)
               ? std::min(parameters.angleChangeLimit, GetLongestWays(parameters, false).turn + Tolerance)
               : parameters.angleChangeLimit;
}

/// By which a rotary axis turns the most, also where its limits leave it only the long way round.
double GetLargestWay(const PostedStep& from, const PostedStep& to) noexcept
{
    double largest = 0;
    // The way from 350 to 10 counts as 340, not 20, since the axis really goes that far. Angles
    // must have been unwound before, unless such a way is meant.
    for (std::size_t axis = 0; axis < to.GetAngles().size(); ++axis)
        largest = std::max(largest, std::abs(to.GetAngles()[axis] - from.GetAngles()[axis]));
    return largest;
}

} // namespace

void UnwindAngles(PostedSteps& steps)
{
    // Turns added to one step carry over to those after it: 350, 10, 20 becomes 350, 370, 380,
    // with one turn found at the second step and none more at the third. The first step keeps its
    // angles.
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
                    if (!step.IsRapid() && GetLargestWay(previous, step) > GetLimitInCuts(step, solver.GetParameters()))
                        inserted = MakeWayAround(previous, step, solver);
                });
}

void Reverse(PostedSteps& steps)
{
    // Whether a way is rapid, and its feed rate, are told by the step at its end, and backwards
    // that is the other end. Each round takes the way between two steps that aren't inserted.
    // Where just one of them is rapid, the way gets the feed rate of the other.
    for (auto from = steps.begin(); from != steps.end();)
    {
        const auto to = std::ranges::find(from + 1, steps.end(), false, &PostedStep::IsInserted);
        if (to != steps.end() && from->IsRapid() != to->IsRapid())
        {
            const double feedRate = (from->IsRapid() ? to : from)->GetFeedRate();
            // The step at the far end is left out, so that the next round still finds it as it
            // was.
            for (auto step = from; step != to; ++step)
            {
                step->SetRapid(false);
                step->SetFeedRate(feedRate);
            }
        }
        from = to;
    }
    std::ranges::reverse(steps);
}

void ContinueFrom(const PostedStep& last, PostedSteps& steps, const PoseSolver& solver)
{
    PostedStep start = last;
    solver.TurnAtRest(start, last.GetAngles()); // it may tell its place in another frame
    for (std::size_t axis = 0; axis < start.GetAngles().size(); ++axis)
    {
        const double first = std::as_const(steps.front()).GetAngles()[axis];
        // The whole turns that bring the first step nearest to where the last toolpath ended: from
        // 700, a first angle of 10 gets 720 and becomes 730.
        double turn = WholeTurn * misc::GetTurnsToNearest(last.GetAngles()[axis], first);
        const AngleRange angles = GetAngles(steps, axis);
        // Gives up one turn after the other until all angles of the axis fit its travel. If they
        // reach from 10 to 40 and the axis ends at 720, a shift of 720 is too much and 360 is
        // taken. With no turn left they stay as they are.
        while (turn != 0 && solver.GetParameters().KeepsRotaryLimits() &&
               !GetTravel(solver, axis).Holds(angles.Shift(turn)))
            turn -= std::copysign(WholeTurn, turn);
        for (PostedStep& step : steps)
            step.GetAngles()[axis] += turn;
    }
    // Only the way to the first step is looked at here, as the same shift for all steps leaves the
    // ways between them unchanged.
    PostedSteps joint = {std::move(start), steps.front()};
    RetractAtLargeTurns(joint, solver);
    // The last one of the joint is left out, since the list already begins with it. The start goes
    // in, with whatever was inserted after it.
    steps.insert(steps.begin(), joint.begin(), joint.end() - 1);
}

void AttachArcs(PostedSteps& steps, const SourceMoves& sources, const PoseSolver& solver)
{
    if (solver.GetMachine().GetMachineType() == vxMachDef::SixAxis)
        return;
    // Runs on from arc to arc and never back, so arcs and steps have to be in the same order.
    auto step = steps.begin();
    for (const SourceArc& arc : sources.arcs)
    {
        // What leads to the first move is no piece of the arc yet.
        const auto isFirst = [&](const PostedStep& each)
        { return each.GetSource() == arc.first && !each.IsInserted(); };
        step = std::find_if(step, steps.end(), isFirst);
        if (step == steps.end())
            return;
        const ArcRecords records(arc, *step, solver);
        for (; step != steps.end() && step->GetSource() <= arc.last; ++step)
            if (step->GetMoveType() == sources.moves[step->GetSource()].notes.type) // else the tool is drawn back
                step->SetHelixFitInfo(records.Choose(arc, *step));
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
    std::array<double, 3> shifts{};
    for (PostedStep& step : steps)
        for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
        {
            double& angle = step.GetAngles()[axis];
            const double given = ApplyAngleMode(angle, setup.angleModes[axis]);
            const double shift = given - std::exchange(angle, given);
            // Shifts are whole turns, so they differ by nothing or by 360 and more. From 0 to 360,
            // the angles 350 and 370 are given as 350 and 10 with shifts of 0 and -360; the mark
            // then tells that the axis goes on by 20 and not back by 340.
            const bool goesOn = std::abs(shift - std::exchange(shifts[axis], shift)) > 180;
            // No way leads to the first step, and its shift is compared with a mere zero.
            if (goesOn && &step != &steps.front())
                step.SetTurnsShortWay(true);
        }
}

void RemoveDuplicates(PostedSteps& steps)
{
    if (steps.empty())
        return;
    // Steps are compared with the last one kept, not with their neighbour, so that many tiny ways
    // add up until one is kept. Of steps in the same place the first stays.
    auto kept = steps.begin();
    for (auto step = kept + 1; step != steps.end(); ++step)
        if (!StandsStill(*kept, *step) || AreOnArc(*kept, *step))
            if (++kept != step)
                *kept = std::move(*step);
    steps.erase(kept + 1, steps.end());
}

void PlaceOnPart(PostedSteps& steps, const vxMachDef::Matrix& place)
{
    const auto move = [&place](vxMachDef::Point point, bool isDirection)
    {
        point.Transform(place, isDirection);
        return point;
    };
    for (PostedStep& step : steps)
    {
        step.SetToolpathPoint(move(step.GetToolpathPoint(), false));
        step.SetToolOrientation(move(step.GetToolOrientation(), true));
        if (step.HasSawOrientation())
            step.SetSawOrientation(move(step.GetSawOrientation(), true));
        if (!step.GetHelixFitInfo())
            continue;
        // Steps on an arc share its record, so a copy is placed and the shared one stays as it is
        // for the others. The centre on the machine is kept, as are the angles and points of the
        // axes.
        vxHelixFitInfo arc = *step.GetHelixFitInfo();
        arc.centre = move(arc.centre, false);
        arc.axis = move(arc.axis, true);
        step.SetHelixFitInfo(misc::MakeAutoPointer<vxHelixFitInfo>(arc));
    }
}

} // namespace post
