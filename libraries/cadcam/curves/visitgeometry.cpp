/*
 * Finds out a curve's kind and returns a typed pointer to it. Identify hands a Finder to the
 * curve's AcceptVisitor, the curve calls back the Visit for its own kind, and that one stores the
 * address in found. The result points at the curve that was passed in, so it must not be used
 * after that curve is gone.
 */
#include <cadcam/curves/visitgeometry.h>

namespace cadcam::visiting
{
namespace
{

/// A visitor that keeps a pointer to what it has visited. Each level of the class handles one of the kinds.
template <class Visitor, class Found, class Kinds = Found>
struct Finder : Visitor
{
    Found found;
};
// Takes one kind off the list per level until none is left and the general template above supplies
// found. The using line keeps the inherited overloads visible, which the Visit declared here would
// otherwise hide.
template <class Visitor, class Found, class Kind, class... Others>
struct Finder<Visitor, Found, OneOf<Kind, Others...>> : Finder<Visitor, Found, OneOf<Others...>>
{
    using Finder<Visitor, Found, OneOf<Others...>>::Visit;
    void Visit(Kind& kind) override { this->found = &kind; }
};

template <class Visitor, class Found, class Curve>
Found Find(Curve& curve)
{
    Finder<Visitor, Found> finder;
    curve.AcceptVisitor(finder);
    return finder.found;
}

} // namespace

template <class T>
PlaneCurve<T> Identify(vx2dGeometry<T>& curve)
{
    return Find<vx2dGeometryVisitor<T>, PlaneCurve<T>>(curve);
}

template <class T>
ConstPlaneCurve<T> Identify(const vx2dGeometry<T>& curve)
{
    return Find<vx2dGeometryConstVisitor<T>, ConstPlaneCurve<T>>(curve);
}

template <class T>
ConstSpaceCurve<T> Identify(const vx3dGeometry<T>& curve)
{
    return Find<vx3dGeometryConstVisitor<T>, ConstSpaceCurve<T>>(curve);
}

template PlaneCurve<float> Identify(vx2dGeometry<float>&);
template PlaneCurve<double> Identify(vx2dGeometry<double>&);
template ConstPlaneCurve<float> Identify(const vx2dGeometry<float>&);
template ConstPlaneCurve<double> Identify(const vx2dGeometry<double>&);
template ConstSpaceCurve<float> Identify(const vx3dGeometry<float>&);
template ConstSpaceCurve<double> Identify(const vx3dGeometry<double>&);

} // namespace cadcam::visiting
