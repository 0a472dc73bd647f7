/*
 * Draws a tool back along its axis until a linear axis meets its limit. RetractToMachineLimits
 * works on a clone, completes its orientation and whichever point is to be updated, and shifts it
 * to learn which way the linear axes go. FindLimit then cuts that line at the limits. As the cut
 * is made in axis values, the toolpath point is calculated from them last.
 */
#include <post/moves/retracting.h>

#include <post/kinematics/machinepoints.h>
#include <post/moves/limits.h>
#include <post/moves/toolaxis.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <array>
#include <cmath>

namespace post
{
namespace
{

using Point = vxMachDef::Point;
using Coordinate = double Point::*;
using cadcam::Rounding;

constexpr std::array<Coordinate, 3> Coordinates = {&Point::x, &Point::y, &Point::z};

void ForgetY(vxPostedMove& move) noexcept
{
    const Point& point = move.GetPoint();
    move.SetPoint({point.x, 0, point.z});
}

/// Where the way from the start through the target leaves the limits. Where it doesn't, or only behind the start, it is
/// the start.
Point FindLimit(const Point& start, const Point& target, const vxMachDef& machine, const RetractOptions& options)
{
    const LinearAxes& axes = machine.GetLinearAxes();
    const Point margin = {options.margin, options.margin, options.margin};
    const Point minimum = axes.minimum + margin;
    const Point maximum = axes.maximum - margin;
    const Point way = cadcam::GetNormalized(target - start);
    for (const Coordinate across : Coordinates)
    {
        // An axis that hardly moves reaches no limit, and the division below would be by almost
        // zero.
        if (std::abs(way.*across) <= Rounding)
            continue;
        // Each axis proposes the point where it meets its own limit, which counts only if the
        // others are inside there. From (0, 0, 100) along (0, 0.6, 0.8) with maxima of 400 in Y
        // and 500 in Z, Y proposes Z = 633 and is rejected; Z proposes Y = 300, which is the end.
        const double limit = way.*across < 0 ? minimum.*across : maximum.*across;
        const double distance = (limit - start.*across) / way.*across;
        if (distance <= Rounding)
            continue;
        Point end = start + distance * way;
        end.*across = limit;
        const auto isInside = [&](Coordinate along)
        {
            return along == across || (along == &Point::y && options.ignoresY) ||
                   (end.*along >= minimum.*along - LinearLimitTolerance &&
                    end.*along <= maximum.*along + LinearLimitTolerance);
        };
        if (std::ranges::all_of(Coordinates, isInside))
            return end;
    }
    return start;
}

} // namespace

misc::vxAutoPointer<vxPostedMove> RetractToMachineLimits(const vxPostedMove& move, const vxMachDef& machine,
                                                         const Point& offset, double toolLength,
                                                         const RetractOptions& options)
{
    using namespace vxMachDefUtils;
    // Serves only to give the direction, which FindLimit normalises, so the limit may be nearer or
    // farther than this.
    constexpr double FarAway = 1000;
    if (options.margin < 0)
        throw vxPostException(codes::NegativeOffset);

    const auto start = move.Clone();
    // This is a view into the clone, which has to outlive it. The angles hold for the retracted
    // move, too, as only linear axes move.
    const auto angles = std::as_const(*start).GetAngles();
    if (start->GetToolOrientation() == Point())
    {
        if (!options.findsOrientation)
            throw vxPostException(codes::InvalidVector);
        start->SetToolOrientation(GetDirectionOnPart(machine, machine.GetSpindleDirection(), angles));
    }
    if (options.update == RetractOptions::Update::ToolpathPoint)
        start->SetToolpathPoint(GetToolpathPoint(machine, offset, toolLength, start->GetPoint(), angles));
    if (options.update == RetractOptions::Update::MachinePoint)
        start->SetPoint(GetMachinePoint(machine, offset, toolLength, start->GetToolpathPoint(), angles));

    auto retracted = ShiftAlongToolOrientation(*start, machine, offset, toolLength, FarAway);
    if (options.ignoresY)
    {
        // With Y at 0 in both moves it has no share in the direction, and the result has Y = 0 as
        // well.
        ForgetY(*start);
        ForgetY(*retracted);
    }
    retracted->SetPoint(FindLimit(start->GetPoint(), retracted->GetPoint(), machine, options));
    retracted->SetToolpathPoint(GetToolpathPoint(machine, offset, toolLength, retracted->GetPoint(), angles));
    return retracted;
}

} // namespace post
