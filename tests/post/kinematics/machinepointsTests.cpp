/*
 * Checks the conversion between toolpath points and axis values against a separate forward model
 * of the machine. Random poses go through GetMachinePoint; PlaceTool then shows where those values
 * put the tool, and GetToolpathPoint has to lead back to the start. A second test covers points
 * that a rotation must leave alone.
 */
#include <post/kinematics/machinepoints.h>

#include <tests/post/kinematics/ForwardChain.h>
#include <tests/post/kinematics/TestMachines.h>

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

TEST(machinepointsTest, BringTheTipToItsPoint)
{
    tests::RandomPoses poses;
    const Point offset = {1, 2, -3};
    for (const auto& [name, machine] : tests::MakeMachines())
        for (int count = 0; count < 1000; ++count)
        {
            const std::vector<double> angles = poses.PickAngles(*machine);
            const Point point = poses.PickPoint();
            const double length = poses.PickLength();
            const Point values = vxMachDefUtils::GetMachinePoint(*machine, offset, length, point, angles);
            // The model isn't told of the offset, so its tip has to lie at offset + point.
            const tests::ToolPose pose = tests::PlaceTool(*machine, length, values, angles);
            const Point back = vxMachDefUtils::GetToolpathPoint(*machine, offset, length, values, angles);
            const Point spindle = vxMachDefUtils::GetDirectionOnPart(*machine, machine->GetSpindleDirection(), angles);
            // Slides on rotary axes go far where they nearly lie in one plane.
            ASSERT_LT(GetLength(pose.tip - (offset + point)), 1e-6) << name;
            ASSERT_LT(GetLength(pose.direction - spindle), 1e-12) << name;
            ASSERT_LT(GetLength(back - point), 1e-6) << name;
        }
}

TEST(machinepointsTest, LeavePointsThatDontTurn)
{
    const Point centre = {1, 2, 3};
    const Point axis = {0, 0, 2};
    const Point point = {0.1, 0.2, 0.3};
    // The sine of 2 pi isn't exactly zero in doubles, so equality without a tolerance demands that
    // whole turns be recognised.
    for (const double turns : {0, 1, -1, 2})
        EXPECT_EQ(vxMachDefUtils::RotatePointAroundAxis(point, axis, centre, 2 * std::numbers::pi * turns), point);
    const Point onAxis = {1, 2, 0.3};
    EXPECT_EQ(vxMachDefUtils::RotatePointAroundAxis(onAxis, axis, centre, 0.1), onAxis);
}

} // namespace
