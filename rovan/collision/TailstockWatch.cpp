/*
 * Decides whether a tail stock and its part need a check, from where one stands in the coordinates
 * of the other. MustBeChecked filters in steps: an unchanged place needs none, and a place on the
 * axis needs one only when the tail stock comes closer. What it remembers changes with each
 * answer, so a second call for the same place can answer differently.
 */
#include <rovan/collision/TailstockWatch.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/walks.h>

#include <cmath>

namespace
{

using Matrix = rovan::mkdKinematicObject::Matrix;
using Point = cadcam::vxTPoint3d<float>;
using Box = cadcam::vx3dBoundingBox<float>;

Point GetMiddle(const Box& box)
{
    return 0.5F * (box.min + box.max);
}

/// Empty for an object without a shape.
Box GetPlacedBox(const rovan::mkdPolygonalGeometry& object)
{
    Box box = object.GetMesh() ? object.GetMesh()->GetBoundingBox() : Box();
    box.Transform(object.GetTransform());
    return box;
}

bool AreSame(const Matrix& first, const Matrix& second, float tolerance)
{
    // Rotations are compared exactly, so the slightest turn counts as a move; only the shift has a
    // tolerance.
    return first.GetRotation() == second.GetRotation() &&
           GetLength(first.GetTranslation() - second.GetTranslation()) < tolerance;
}

} // namespace

bool TailstockWatch::MustBeChecked(const Part& tailstock, const Part& part, const rovan::vxRovanMachDef* machine,
                                   float tolerance)
{
    // Such a transform has no inverse, so there is no relative place to compare; what is
    // remembered stays as it is.
    if (part.GetTransform().GetDeterminant() == 0)
        return true;
    const Matrix place = Matrix::Multiply(part.GetTransform().GetInverse(), tailstock.GetTransform());
    if (m_checkedPlace && AreSame(place, *m_checkedPlace, tolerance))
        return false;

    const Box tailstockBox = GetPlacedBox(tailstock);
    const Box partBox = GetPlacedBox(part);
    const bool haveShapes = tailstockBox.IsInitialized() && partBox.IsInitialized();
    const float distance = haveShapes ? GetLength(GetMiddle(tailstockBox) - GetMiddle(partBox)) : 0;
    const bool isNear = haveShapes && tailstockBox.Intersects(partBox);
    // With tolerance 0.1 and a remembered 100, steps of 0.04 along the line of the middles give
    // 99.96, 99.92 and 99.88; only the last is below 99.9 and counts as closer.
    const bool comesCloser = !m_distance || distance < *m_distance - tolerance;
    if (!isNear)
        m_distance.reset();
    else if (comesCloser || distance > *m_distance) // else many small steps would never bring it closer
        m_distance = distance;
    if (!comesCloser && machine != nullptr && IsAligned(*machine, tailstock.GetName(), part.GetName()))
        return false;
    m_checkedPlace = place;
    return true;
}

bool TailstockWatch::IsAligned(const rovan::vxRovanMachDef& machine, const misc::vxstring& tailstockName,
                               const misc::vxstring& otherName)
{
    constexpr double Tolerance = 1e-6; // of the cosine between the axis and the way to the tail stock
    if (!machine.ContainsObjectInTree(tailstockName, {}) || !machine.ContainsObjectInTree(otherName, {}))
        return false;
    const auto axis = misc::DynamicPointerCast<rovan::mkdRotationalAxis>(
        rovan::vxRovanMachDefHelper::GetRotationalAxisAbove(machine, otherName));
    const auto tailstock =
        misc::DynamicPointerCast<rovan::mkdPolygonalGeometry>(machine.GetKinematicObject(tailstockName));
    if (!axis || !tailstock || !tailstock->GetMesh())
        return false;

    Point middle = GetMiddle(tailstock->GetMesh()->GetBoundingBox());
    middle.Transform(tailstock->GetTransform());
    Point centre = axis->GetRotationCenter();
    centre.Transform(axis->GetTransform());
    const cadcam::vxTPoint3d<double> way(middle - centre);
    const cadcam::vxTPoint3d<double> direction(axis->GetTransformedDirection());
    // The dot product equals this length when the way is parallel to the axis, on either side of
    // the centre. The tolerance allows about 0.0014 radians, and a middle right on the centre
    // counts as aligned.
    const double length = GetLength(way) * GetLength(direction);
    return std::abs(std::abs(Dot(way, direction)) - length) <= Tolerance * length;
}
