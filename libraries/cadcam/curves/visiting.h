/*
 * Turns a call on a curve's base class into a call of a function with the curve's own type.
 * CallWithKind wraps the function in a visitor and gives that to AcceptVisitor; the curve picks
 * the Visit for its kind, which passes the curve on. GetKinds names the same kinds as a type list,
 * from which VisitGeometry and VisitPair derive their possible calls at compile time. A new kind
 * of curve therefore has to be added to the callers and to GetKinds alike.
 */
#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/curves/vx3dArc.h>
#include <cadcam/curves/vx3dLine.h>
#include <cadcam/curves/vx3dPoint.h>
#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/values/kindcases.h>

// What VisitGeometry and VisitPair are made of; to use them, read visitgeometry.h.

namespace cadcam::visiting
{

/// Calls the function with the curve as what it is.
template <class T, bool IsConst, class Function>
class PlaneCurveCaller final : public PlaneCurveVisitor<T, IsConst>
{
public:
    template <class Kind>
    using Visited = typename PlaneCurveVisitor<T, IsConst>::template Visited<Kind>;

    // Keeps a reference, so the function must outlive this object. In CallWithKind it is the
    // by-value parameter, which lives until the visit is over.
    explicit PlaneCurveCaller(Function& function) : m_function(function) {}

    void Visit(Visited<vx2dPolyLine<T>>& polyLine) override { m_function(polyLine); }
    void Visit(Visited<vx2dContour<T>>& contour) override { m_function(contour); }
    void Visit(Visited<vx2dArc<T>>& arc) override { m_function(arc); }
    void Visit(Visited<vx2dLine<T>>& line) override { m_function(line); }
    void Visit(Visited<vx2dPoint<T>>& point) override { m_function(point); }

private:
    Function& m_function;
};

// Visits const curves, so a curve in space reaches the function as const even if whoever asks
// could change it.
template <class T, class Function>
class SpaceCurveCaller final : public vx3dGeometryConstVisitor<T>
{
public:
    explicit SpaceCurveCaller(Function& function) : m_function(function) {}

    void Visit(const vx3dPolyLine<T>& polyLine) override { m_function(polyLine); }
    void Visit(const vx3dArc<T>& arc) override { m_function(arc); }
    void Visit(const vx3dLine<T>& line) override { m_function(line); }
    void Visit(const vx3dPoint<T>& point) override { m_function(point); }

private:
    Function& m_function;
};

template <class T, class Function>
void CallWithKind(vx2dGeometry<T>& curve, Function function)
{
    PlaneCurveCaller<T, false, Function> caller(function);
    curve.AcceptVisitor(caller);
}
template <class T, class Function>
void CallWithKind(const vx2dGeometry<T>& curve, Function function)
{
    PlaneCurveCaller<T, true, Function> caller(function);
    curve.AcceptVisitor(caller);
}
template <class T, class Function>
void CallWithKind(const vx3dGeometry<T>& curve, Function function)
{
    SpaceCurveCaller<T, Function> caller(function);
    curve.AcceptVisitor(caller);
}

// Has no body because it serves inside decltype, where the return type counts and nothing runs.
// The const overload lists const kinds, to match what CallWithKind passes for a const curve.
template <class T>
KindList<vx2dPolyLine<T>, vx2dContour<T>, vx2dArc<T>, vx2dLine<T>, vx2dPoint<T>> GetKinds(vx2dGeometry<T>&);
template <class T>
KindList<const vx2dPolyLine<T>, const vx2dContour<T>, const vx2dArc<T>, const vx2dLine<T>, const vx2dPoint<T>>
GetKinds(const vx2dGeometry<T>&);
template <class T>
KindList<const vx3dPolyLine<T>, const vx3dArc<T>, const vx3dLine<T>, const vx3dPoint<T>>
GetKinds(const vx3dGeometry<T>&);

} // namespace cadcam::visiting
