/*
 * Takes the third rotary axis out of a set of posting axes and turns what it carried by its
 * minimum angle. Axes below it in the machine's tree get new points or directions, and the end on
 * its side, workpiece or tool, turns along.
 */
#include <rovan/machine/posting/thirdrotaryaxis.h>

#include <rovan/machine/query/names.h>

#include <post/kinematics/foldthirdaxis.h>

#include <cmath>

namespace
{

PostingAxes::Point Turn(PostingAxes::Point point, const Place& turn, bool isDirection)
{
    point.Transform(turn, isDirection);
    return point;
}

} // namespace

void RemoveFixedAxis(const rovan::vxRovanMachDef& definition, PostingAxes& axes, TurnedEnds& ends)
{
    constexpr double SmallestAngle = 1e-12;
    const PostingAxes::Rotary third = axes.rotary.at(2);
    axes.rotary.pop_back();
    if (std::abs(third.axis.minimum) <= SmallestAngle)
        return;

    const Place turn = post::GetTurn(third.axis, third.axis.minimum);
    for (PostingAxes::Rotary& other : axes.rotary)
        if (rovan::vxRovanMachDefHelper::FindInSubtree(definition.GetNameMap(), third.name, other.name))
        {
            other.axis.point = Turn(other.axis.point, turn, false);
            other.axis.direction = Turn(other.axis.direction, turn, true);
        }
    for (PostingAxes::Linear& linear : axes.linear)
        if (rovan::vxRovanMachDefHelper::FindInSubtree(definition.GetNameMap(), third.name, linear.name))
            linear.direction = Turn(linear.direction, turn, true);
    if (third.position == PostingAxes::Position::Table)
    {
        ends.workpiecePlace = Place::MultiplyAffine(turn, ends.workpiecePlace.value_or(Place()));
        return;
    }
    ends.spindleDirection = Turn(ends.spindleDirection, turn, true);
    Place place = ends.toolPlace.value_or(Place());
    // Just the offset of the tool turns here, since the spindle direction has already taken the
    // rotation. Without a tool place the origin is turned, and it moves when the axis doesn't pass
    // through it.
    place.SetTranslation(Turn(place.GetTranslation(), turn, false));
    ends.toolPlace = place;
}
