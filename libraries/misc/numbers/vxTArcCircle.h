#pragma once

#include <misc/numbers/vxTSpaceLocation.h>
#include <misc/numbers/vxTijCoordSystem3d.h>

namespace geoDef
{

/// An arc in its own plane. It runs from the start angle, seen from the first axis towards the second; angles are in
/// radians, and a negative sweep runs the other way.
template <class T>
struct ROVAN_API vxTArcCircleBase
{
    T radius;
    T startAngle;
    T sweepAngle;
};

/// An arc of a circle in space.
template <class T>
class ROVAN_API vxTArcCircle : public vxTGeometry2d<T>
{
public:
    using Location = vxTSpaceLocation<T>;

    vxTArcCircle(const vxTArcCircleBase<T>& base, const typename Location::CoordSystem& system,
                 typename Location::Parent parent = nullptr)
        : vxTGeometry2d<T>(system, std::move(parent)), m_base(base)
    {
    }

    [[nodiscard]] const vxTArcCircleBase<T>& GetBase() const { return m_base; }

private:
    vxTArcCircleBase<T> m_base;
};

using Vector = mathdef::vxTVector3<double>;

/// The arc from start through the inner point to end.
/// @throws misc::vxException when the points lie on a line or the inner one is start or end
[[nodiscard]] ROVAN_API vxTArcCircle<double>
MakeArcCircleFrom3Points(const Vector& start, const Vector& inner, const Vector& end,
                         vxTSpaceLocation<double>::Parent parent = nullptr);

/// The arc from start to end whose bulge is the tangent of a quarter of its sweep.
///
/// A positive bulge runs counter-clockwise about the normal. The same bulge with a minus sign gives the rest of the
/// same circle, run clockwise.
/// @throws misc::vxException when the bulge is 0, or start and end don't lie in one plane with this normal
[[nodiscard]] ROVAN_API vxTArcCircle<double> MakeArcCircleFromBulge(const Vector& start, const Vector& end,
                                                                    const Vector& normal, double bulge,
                                                                    vxTSpaceLocation<double>::Parent parent = nullptr);

/// The centre of the circle through three points.
/// @throws misc::vxException when they lie on a line
[[nodiscard]] ROVAN_API Vector GetCircleCenter(const Vector& p1, const Vector& p2, const Vector& p3);

/// The angle, up to a full turn, from start through the inner point to end, all seen from the centre.
/// @throws misc::vxException when the inner point is start or end
[[nodiscard]] ROVAN_API double GetArcSweepAngle(const Vector& start, const Vector& inner, const Vector& end);

/// The same for the points' places in the plane, whatever their z.
[[nodiscard]] ROVAN_API double GetArcSweepAngle2d(const Vector& start, const Vector& inner, const Vector& end);

/// The unit vector in the plane of both that is perpendicular to the base, on the direction's side.
/// @throws misc::vxException when they are collinear
[[nodiscard]] ROVAN_API Vector GetOrthogonalOnBase(const Vector& base, const Vector& direction);

/// The system of an arc that begins at start, seen from the centre, and runs counter-clockwise about the unit normal.
[[nodiscard]] ROVAN_API vxTijCoordSystem3d<double> MakeArcCoordSystem(const Vector& start, const Vector& normal,
                                                                      const Vector& centre);

} // namespace geoDef
