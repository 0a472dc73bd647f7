#include <post/kinematics/foldthirdaxis.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

#include <utility>

// The third axis is the innermost one of a head: it turns the tool before the others do. Of a table it is the outermost
// one: it turns the part, and those of the other axes that stand in the table as well, once and for all.

namespace post
{
namespace
{

using Matrix = vxMachDef::Matrix;
using Position = RotaryAxis::Position;

void TurnAxis(RotaryAxis& axis, const Matrix& turn) noexcept
{
    axis.direction.Transform(turn, true);
    axis.point.Transform(turn);
}

/// The linear axes that are mounted on the third axis.
void TurnCarried(LinearAxes& axes, const Matrix& turn) noexcept
{
    vxMachDef::Point* const directions[] = {&axes.x, &axes.y, &axes.z};
    for (std::size_t index = 0; index < axes.carriers.size(); ++index)
        if (axes.carriers[index][2])
            directions[index]->Transform(turn, true);
}

/// Only the place of the tool transform counts, and a missing one stands at the origin.
misc::vxAutoPointer<const Matrix> TurnPlace(const misc::vxAutoPointer<const Matrix>& transform, const Matrix& turn)
{
    Matrix turned = transform ? *transform : Matrix();
    vxMachDef::Point place = turned.GetTranslation();
    place.Transform(turn);
    turned.SetTranslation(place);
    return misc::MakeAutoPointer<Matrix>(turned);
}

vx5axMachDef::RotationType GetRotationType(Position first, Position second) noexcept
{
    if (first != second)
        return vx5axMachDef::TableHead;
    return first == Position::Head ? vx5axMachDef::HeadHead : vx5axMachDef::TableTable;
}

} // namespace

Matrix GetTurn(const RotaryAxis& axis, double angle)
{
    const Matrix turn = cadcam::RotationMatrixAroundAxis(cadcam::GetNormalized(axis.direction), angle);
    vxMachDef::Point moved = axis.point;
    moved.Transform(turn);
    return Matrix::Multiply(Matrix::CreateTranslation(axis.point - moved), turn);
}

FoldedMachine FoldThirdAxis(const vx6axMachDef& machine)
{
    const auto positions = machine.GetPositions();
    std::array axes = {machine.GetRotaryAxes()[0], machine.GetRotaryAxes()[1]};
    vxMachDef::Basics basics{.units = machine.GetUnits(),
                             .spindleDirection = machine.GetSpindleDirection(),
                             .linearAxes = machine.GetLinearAxes(),
                             .transforms = machine.GetTransforms()};
    Matrix partTurn;
    Matrix toolTurn;
    if (const double angle = machine.GetThirdAxisAngle(); angle != 0)
    {
        const Matrix turn = GetTurn(machine.GetRotaryAxes()[2], angle);
        TurnCarried(basics.linearAxes, turn);
        auto& [workpiece, tool] = basics.transforms;
        if (positions[2] == Position::Head)
        {
            toolTurn = turn;
            basics.spindleDirection.Transform(turn, true);
            tool = TurnPlace(tool, turn);
        }
        else
        {
            partTurn = turn;
            workpiece = misc::MakeAutoPointer<Matrix>(workpiece ? Matrix::Multiply(turn, *workpiece) : turn);
            for (std::size_t index = 0; index < axes.size(); ++index)
                if (positions[index] == Position::Table)
                    TurnAxis(axes[index], turn);
        }
    }
    basics.spindleDirection = cadcam::GetNormalized(basics.spindleDirection);
    for (LinearAxes::Carriers& carriers : basics.linearAxes.carriers)
        carriers.reset(2);

    const auto rotationType = GetRotationType(positions[0], positions[1]);
    const bool isExchanged = positions[0] == Position::Head && positions[1] == Position::Table;
    if (isExchanged)
    {
        std::swap(axes[0], axes[1]);
        for (LinearAxes::Carriers& carriers : basics.linearAxes.carriers)
        {
            const bool isFirst = carriers[0];
            carriers[0] = carriers[1];
            carriers[1] = isFirst;
        }
    }
    if (rotationType == vx5axMachDef::HeadHead)
        axes[0].point = axes[0].point - axes[1].point;
    return {.machine = vx5axMachDef(rotationType, axes, basics),
            .partTurn = partTurn,
            .toolTurn = toolTurn,
            .isExchanged = isExchanged};
}

} // namespace post
