/*
 * Computes where a tool stands on the part for given axis values and angles, independently of the
 * posting code that the tests compare with it. PlaceTool builds one matrix from the part to the
 * machine and one from the tool to the machine, and joins them by inverting the first. RandomPoses
 * supplies the values to feed it.
 */
#pragma once

#include <post/machines/vx5axMachDef.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

#include <random>
#include <span>
#include <vector>

/// The way from the part to the tool by one matrix for each axis, as a machine goes it: what posting turns round.
namespace tests
{

using Point = post::vxMachDef::Point;
using Matrix = post::vxMachDef::Matrix;

struct ToolPose
{
    Point tip;
    Point direction; ///< into the spindle
    Point saw;       ///< the x axis of the spindle, or any direction that was asked for
};

// The rightmost matrix acts first: the centre goes to the origin, the turn follows, and the centre
// goes back. A quarter turn about (310, 250) along Z takes the origin to (560, -60).
inline Matrix TurnAbout(const post::RotaryAxis& axis, const Point& centre, double angle)
{
    const Matrix turn = cadcam::RotationMatrixAroundAxis(cadcam::GetNormalized(axis.direction), angle);
    return Matrix::Multiply(Matrix::Multiply(Matrix::CreateTranslation(centre), turn),
                            Matrix::CreateTranslation(-centre));
}

/// In the frame of the part.
inline ToolPose PlaceTool(const post::vxMachDef& machine, double toolLength, const Point& axisValues,
                          std::span<const double> angles, const Point& saw = {1, 0, 0})
{
    using enum post::RotaryAxis::Position;
    const auto axes = machine.GetRotaryAxes();
    const auto positions = machine.GetPositions();
    const post::LinearAxes& linear = machine.GetLinearAxes();

    // The directions are used as they are, neither square to each other nor of length one by
    // necessity.
    const Point ways[] = {axisValues.x * linear.x, axisValues.y * linear.y, axisValues.z * linear.z};
    const auto slide = [&](const auto& isHere)
    {
        Point way;
        for (std::size_t index = 0; index < std::size(ways); ++index)
            if (isHere(linear.carriers[index]))
                way = way + ways[index];
        return way;
    };
    Matrix table;
    Matrix head = Matrix::CreateTranslation(slide([](const auto& carriers) { return carriers.none(); }));
    for (std::size_t index = 0; index < axes.size(); ++index)
    {
        // A slide stands between the last axis that carries it and the next one towards its end of the machine.
        if (positions[index] == Table)
        {
            // In the table the first axis is next to the part, so a slide goes with the lowest
            // axis that carries it. The minus sign is there because the part moves instead of the
            // tool.
            const Point way =
                slide([&](const auto& carriers) { return carriers[index] && (carriers << (3 - index)).none(); });
            table = Matrix::Multiply(Matrix::CreateTranslation(-way), table);
            table = Matrix::Multiply(TurnAbout(axes[index], axes[index].point, angles[index]), table);
        }
        else
        {
            // In a head of exactly two axes the first point counts from the second one: (310, 250,
            // 0) and (0, 30, -120) give a centre of (310, 280, -120).
            const bool isForkOfTwo = axes.size() == 2 && positions[0] == Head && index == 0;
            const Point centre = isForkOfTwo ? axes[0].point + axes[1].point : axes[index].point;
            head = Matrix::Multiply(head, TurnAbout(axes[index], centre, angles[index]));
            // In the head the last axis is next to the tool, so here the highest carrying axis
            // decides. Carriers 0b11 put a slide behind axis 1, and 0b01 between the two.
            const Point way =
                slide([&](const auto& carriers) { return carriers[index] && (carriers >> (index + 1)).none(); });
            head = Matrix::Multiply(head, Matrix::CreateTranslation(way));
        }
    }
    const Matrix toolOnPart = Matrix::Multiply(table.GetInverse(), head);

    Point holder;
    if (const auto& transform = machine.GetTransforms().tool)
        holder = transform->GetTranslation();
    // The direction points into the spindle, so the tip lies the other way from the holder.
    ToolPose pose = {holder - toolLength * machine.GetSpindleDirection(), machine.GetSpindleDirection(), saw};
    // The cast relies on each machine with two rotary axes being a vx5axMachDef.
    if (axes.size() == 2 &&
        static_cast<const post::vx5axMachDef&>(machine).GetRotationType() == post::vx5axMachDef::TableTableWithoutTool)
        pose.tip = {};
    pose.tip.Transform(toolOnPart);
    pose.direction.Transform(toolOnPart, true);
    pose.saw.Transform(toolOnPart, true);
    return pose;
}

class RandomPoses
{
public:
    std::vector<double> PickAngles(const post::vxMachDef& machine)
    {
        std::vector<double> angles(machine.GetRotaryAxes().size());
        for (double& angle : angles)
            angle = 180 * Pick();
        return angles;
    }
    Point PickPoint() { return {500 * Pick(), 500 * Pick(), 500 * Pick()}; }
    double PickLength() { return 100 + 50 * Pick(); }

private:
    double Pick() { return m_distribution(m_random); }

    // The fixed seed makes each new object repeat the same sequence, so an added or moved pick
    // changes all poses after it.
    std::mt19937 m_random{1};
    std::uniform_real_distribution<double> m_distribution{-1, 1};
};

} // namespace tests
