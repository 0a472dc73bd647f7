#pragma once

#include <tests/post/kinematics/ForwardChain.h>
#include <tests/post/kinematics/TestMachines.h>

#include <post/toolpaths/posttoolpath.h>

#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>

#include <gtest/gtest.h>

#include <numeric>

/// Toolpaths that a machine can follow, and whether what was posted for them does. The machine itself tells where its
/// tool is, by the matrices of ForwardChain.h.
namespace tests
{

inline Point GetSawDirection(const post::vxMachDef& machine)
{
    const auto* const saw = dynamic_cast<const post::vx6axCSMachDef*>(&machine);
    return saw != nullptr ? saw->GetSawDirection() : Point{1, 0, 0};
}

/// Where the tip is in the frame of the part as it lies on the machine.
inline ToolPose GetPose(const post::vxMachDef& machine, const post::PostingSetup& setup, const Point& values,
                        std::span<const double> angles)
{
    ToolPose pose = PlaceTool(machine, setup.toolLength, values, angles, GetSawDirection(machine));
    pose.tip = pose.tip - setup.offset;
    return pose;
}

inline misc::vxAutoPointer<cadcam::vxCNCMove> MakeMove(const post::vxMachDef& machine, const ToolPose& pose,
                                                       bool isRapid = false)
{
    const cadcam::vx5axMove move{cadcam::vxCNCMove(pose.tip, pose.direction, isRapid ? 0 : 800, isRapid)};
    return machine.GetMachineType() == post::vxMachDef::ChainSaw ? cadcam::vx6axMove(move, pose.saw).Clone()
                                                                 : move.Clone();
}

/// What a tool does when the axes wander about at random.
/// They stay within the limits of the rotary axes.
/// @param turn by which a rotary axis turns at most from move to move, in degrees
inline cadcam::vxToolPath MakeRandomToolpath(const post::vxMachDef& machine, const post::PostingSetup& setup,
                                             std::size_t count, double turn, std::mt19937& random)
{
    std::uniform_real_distribution<double> pick(-1, 1);
    Point values = {300 * pick(random), 300 * pick(random), 300 * pick(random)};
    const bool isFixed = machine.GetMachineType() == post::vxMachDef::SixAxis;
    std::vector<double> angles;
    for (const post::RotaryAxis& axis : machine.GetRotaryAxes())
    {
        const double margin = static_cast<double>(count) * turn; // which the walk may take
        const double minimum = std::max(axis.minimum + margin, -180.0);
        const double maximum = std::min(axis.maximum - margin, 180.0);
        angles.push_back(isFixed && angles.size() == 2
                             ? axis.maximum
                             : std::midpoint(minimum, maximum) + (maximum - minimum) / 2 * pick(random));
    }
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(machine.GetUnits());
    for (std::size_t index = 0; index < count; ++index)
    {
        toolpath.AddMove(MakeMove(machine, GetPose(machine, setup, values, angles)));
        values = values + Point{10 * pick(random), 10 * pick(random), 10 * pick(random)};
        for (std::size_t axis = 0; axis < (isFixed ? 2 : angles.size()); ++axis)
            angles[axis] += turn * pick(random);
    }
    return toolpath;
}

struct Exactness
{
    double tip = 1e-6;
    double direction = 2e-4; ///< what counts as lying along a rotary axis
    double path = 0.25;      ///< of the tip from the straight line between two moves, in steps of 3 degrees
};

inline bool IsRetract(post::vxPostedMove::Type type)
{
    using enum post::vxPostedMove::Type;
    return type == RewindRetract || type == Rewind || type == RewindApproach || type == Retract ||
           type == ConnectionInClearanceArea;
}

inline double GetDistanceToLine(const Point& point, const Point& from, const Point& to)
{
    const Point way = to - from;
    const double square = Dot(way, way);
    const double part = square == 0 ? 0 : std::clamp(Dot(point - from, way) / square, 0.0, 1.0);
    return GetLength(point - from - part * way);
}

/// Puts the steps back through the machine: each move of the toolpath is reached in its order, with the direction of
/// its tool and its saw, and between them the tip stays on the path.
inline void ExpectToolpath(const cadcam::vxToolPath& toolpath, const post::PostedSteps& steps,
                           const post::vxMachDef& machine, const post::PostingSetup& setup,
                           const Exactness& exactness = {})
{
    std::vector<misc::vxAutoPointer<cadcam::vxCNCMove>> moves;
    for (const auto& move : toolpath)
        moves.push_back(move);
    std::size_t next = 0;
    for (std::size_t index = 0; index < steps.size(); ++index)
    {
        const post::PostedStep& step = steps[index];
        const ToolPose pose = GetPose(machine, setup, step.GetPoint(), step.GetAngles());
        SCOPED_TRACE(testing::Message() << "step " << index << " of move " << step.GetSource());
        ASSERT_LT(GetLength(pose.tip - step.GetToolpathPoint()), exactness.tip);
        ASSERT_EQ(step.GetSource(), next);
        if (!step.IsInserted())
        {
            const cadcam::vxCNCMove& move = *moves.at(next);
            ASSERT_LT(GetLength(pose.tip - move.GetPosition()), exactness.tip);
            ASSERT_LT(GetLength(pose.direction - move.GetOrientation()), exactness.direction);
            const auto saw = post::GetSawDirection(move);
            ASSERT_TRUE(!saw || GetLength(pose.saw - *saw) < exactness.direction);
            ++next;
        }
        if (index == 0 || step.GetSource() == 0 || IsRetract(step.GetMoveType()) ||
            IsRetract(steps[index - 1].GetMoveType()))
            continue;
        const post::PostedStep& previous = steps[index - 1];
        const std::size_t source = step.GetSource();
        for (const double share : {0.2, 0.35, 0.5, 0.65, 0.8})
        {
            std::vector<double> angles;
            for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
                angles.push_back(std::lerp(previous.GetAngles()[axis], step.GetAngles()[axis], share));
            const Point values = (1 - share) * previous.GetPoint() + share * step.GetPoint();
            const Point tip = GetPose(machine, setup, values, angles).tip;
            ASSERT_LT(GetDistanceToLine(tip, moves[source - 1]->GetPosition(), moves[source]->GetPosition()),
                      exactness.path);
        }
    }
    ASSERT_EQ(next, moves.size());
}

} // namespace tests
