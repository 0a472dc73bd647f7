/*
 * Sends the visit of any kind of curve to one default action, so that a derived class overrides
 * Visit just for the kinds it handles. The five overloads call VisitDefault, which runs the
 * function given to the constructor; a derived class may override VisitDefault instead. One that
 * overrides Visit needs a using declaration for the others, or they are hidden.
 */
#pragma once

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/errors/raising.h>

#include <functional>
#include <utility>

namespace cadcam
{

/// A visitor for classes that handle some kinds only; all others run its default action. New code reads better with
/// VisitGeometry.
template <class T, bool IsConst>
class ROVAN_API PlaneCurveVisitorParam : public PlaneCurveVisitor<T, IsConst>
{
public:
    template <class Kind>
    using Visited = typename PlaneCurveVisitor<T, IsConst>::template Visited<Kind>;

    // Must not be given an empty function: calling one throws std::bad_function_call, and that
    // happens only at the first visit without a handler.
    explicit PlaneCurveVisitorParam(std::function<void()> defaultAction = ThrowNotImplemented)
        : m_defaultAction(std::move(defaultAction))
    {
    }

    // Lets the curve choose the overload, since its kind isn't known here.
    void Run(Visited<vx2dGeometry<T>>& curve) { curve.AcceptVisitor(*this); }

    void Visit(Visited<vx2dPolyLine<T>>&) override { VisitDefault(); }
    void Visit(Visited<vx2dContour<T>>&) override { VisitDefault(); }
    void Visit(Visited<vx2dArc<T>>&) override { VisitDefault(); }
    void Visit(Visited<vx2dLine<T>>&) override { VisitDefault(); }
    void Visit(Visited<vx2dPoint<T>>&) override { VisitDefault(); }

protected:
    virtual void VisitDefault() { m_defaultAction(); }

private:
    std::function<void()> m_defaultAction;
};

template <class T>
using vx2dGeometryConstVisitorParam = PlaneCurveVisitorParam<T, true>;
template <class T>
using vx2dGeometryVisitorParam = PlaneCurveVisitorParam<T, false>;

} // namespace cadcam
