/*
 * Takes one rotary axis out of the list and turns what it carries by its angle, so that the
 * remaining axes describe the machine in that pose. The name tree of the definition tells which
 * axes are carried. At the end, the side on which the axis stands decides whether the workpiece or
 * the tool and spindle are turned.
 */
#include <rovan/machine/posting/fixedrotaryaxis.h>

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

void RemoveFixedAxis(const rovan::vxRovanMachDef& definition, std::size_t index, double angle, PostingAxes& axes,
                     TurnedEnds& ends)
{
    constexpr double SmallestAngle = 1e-12;
    // A copy, since name, axis and position are still needed after the entry is erased.
    const PostingAxes::Rotary fixed = axes.rotary.at(index);
    axes.rotary.erase(axes.rotary.begin() + static_cast<std::ptrdiff_t>(index));
    if (std::abs(angle) <= SmallestAngle)
        return;

    const Place turn = post::GetTurn(fixed.axis, angle);
    for (PostingAxes::Rotary& other : axes.rotary)
        if (rovan::vxRovanMachDefHelper::FindInSubtree(definition.GetNameMap(), fixed.name, other.name))
        {
            // A point turns around the axis where it stands, while a direction must not pick up
            // the offset of the center.
            other.axis.point = Turn(other.axis.point, turn, false);
            other.axis.direction = Turn(other.axis.direction, turn, true);
        }
    for (PostingAxes::Linear& linear : axes.linear)
        if (rovan::vxRovanMachDefHelper::FindInSubtree(definition.GetNameMap(), fixed.name, linear.name))
            linear.direction = Turn(linear.direction, turn, true);
    if (fixed.position == PostingAxes::Position::Table)
    {
        ends.workpiecePlace = Place::MultiplyAffine(turn, ends.workpiecePlace.value_or(Place()));
        return;
    }
    // On the head side, the place only has its translation turned. Its rotation part stays as it
    // was, and the turn of the tool goes into the spindle direction.
    ends.spindleDirection = Turn(ends.spindleDirection, turn, true);
    Place place = ends.toolPlace.value_or(Place());
    place.SetTranslation(Turn(place.GetTranslation(), turn, false));
    ends.toolPlace = place;
}
