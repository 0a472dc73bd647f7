#pragma once

#include <cadcam/curves/vx2dGeometryVisitorParam.h>

namespace cadcam
{

/// Finds out whether a curve is an arc or a line. Other kinds raise "Not implemented".
template <class T, bool IsConst>
class ROVAN_API ArcOrLineVisitor final : public PlaneCurveVisitorParam<T, IsConst>
{
public:
    template <class Kind>
    using Visited = typename PlaneCurveVisitor<T, IsConst>::template Visited<Kind>;

    /// What the last visited curve was; the other one is null.
    [[nodiscard]] Visited<vx2dArc<T>>* GetArc() const noexcept { return m_arc; }
    [[nodiscard]] Visited<vx2dLine<T>>* GetLine() const noexcept { return m_line; }

    using PlaneCurveVisitorParam<T, IsConst>::Visit;
    void Visit(Visited<vx2dArc<T>>& arc) override
    {
        m_arc = &arc;
        m_line = nullptr;
    }
    void Visit(Visited<vx2dLine<T>>& line) override
    {
        m_arc = nullptr;
        m_line = &line;
    }

private:
    Visited<vx2dArc<T>>* m_arc = nullptr;
    Visited<vx2dLine<T>>* m_line = nullptr;
};

template <class T>
using vx2dArcOrLineConstVisitor = ArcOrLineVisitor<T, true>;
template <class T>
using vx2dArcOrLineVisitor = ArcOrLineVisitor<T, false>;

} // namespace cadcam
