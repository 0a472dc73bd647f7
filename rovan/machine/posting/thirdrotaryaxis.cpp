#include <rovan/machine/posting/thirdrotaryaxis.h>

#include <rovan/machine/query/names.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

#include <cmath>

namespace
{

/// Turns about the line of the axis.
Place MakeTurn(const post::RotaryAxis& axis, double degrees)
{
    const Place turn = cadcam::RotationMatrixAroundAxis<double>(cadcam::GetNormalized(axis.direction), degrees);
    const Place there = Place::CreateTranslation(axis.point);
    return Place::MultiplyAffine(Place::MultiplyAffine(there, turn), Place::CreateTranslation(-axis.point));
}

PostingAxes::Point Turn(PostingAxes::Point point, const Place& turn, bool isDirection)
{
    point.Transform(turn, isDirection);
    return point;
}

} // namespace

void FoldThirdAxis(const rovan::vxRovanMachDef& definition, PostingAxes& axes, TurnedEnds& ends)
{
    constexpr double SmallestAngle = 1e-12;
    const PostingAxes::Rotary third = axes.rotary.at(2);
    axes.rotary.pop_back();
    if (std::abs(third.axis.minimum) <= SmallestAngle)
        return;

    const Place turn = MakeTurn(third.axis, third.axis.minimum);
    for (PostingAxes::Rotary& other : axes.rotary)
        if (rovan::vxRovanMachDefHelper::FindInSubtree(definition.GetNameMap(), third.name, other.name))
        {
            other.axis.point = Turn(other.axis.point, turn, false);
            other.axis.direction = Turn(other.axis.direction, turn, true);
        }
    if (third.position == PostingAxes::Position::Table)
    {
        ends.workpiecePlace = Place::MultiplyAffine(turn, ends.workpiecePlace.value_or(Place()));
        return;
    }
    ends.spindleDirection = Turn(ends.spindleDirection, turn, true);
    Place place = ends.toolPlace.value_or(Place());
    place.SetTranslation(Turn(place.GetTranslation(), turn, false));
    ends.toolPlace = place;
}
