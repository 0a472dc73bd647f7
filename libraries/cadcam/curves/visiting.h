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
#include <cadcam/errors/raising.h>

#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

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

    explicit PlaneCurveCaller(Function& function) : m_function(function) {}

    void Visit(Visited<vx2dPolyLine<T>>& polyLine) override { m_function(polyLine); }
    void Visit(Visited<vx2dContour<T>>& contour) override { m_function(contour); }
    void Visit(Visited<vx2dArc<T>>& arc) override { m_function(arc); }
    void Visit(Visited<vx2dLine<T>>& line) override { m_function(line); }
    void Visit(Visited<vx2dPoint<T>>& point) override { m_function(point); }

private:
    Function& m_function;
};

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

template <class... Kinds>
struct KindList
{
};
template <class T>
KindList<vx2dPolyLine<T>, vx2dContour<T>, vx2dArc<T>, vx2dLine<T>, vx2dPoint<T>> GetKinds(vx2dGeometry<T>&);
template <class T>
KindList<const vx2dPolyLine<T>, const vx2dContour<T>, const vx2dArc<T>, const vx2dLine<T>, const vx2dPoint<T>>
GetKinds(const vx2dGeometry<T>&);
template <class T>
KindList<const vx3dPolyLine<T>, const vx3dArc<T>, const vx3dLine<T>, const vx3dPoint<T>>
GetKinds(const vx3dGeometry<T>&);

/// One way to call a case: with curves of these kinds.
template <class... Kinds>
struct Call
{
    template <class Function>
    static constexpr bool Fits = std::is_invocable_v<Function&, Kinds&...>;
};
template <class... Calls>
struct CallList
{
};
template <class... Left, class... Right>
CallList<Left..., Right...> operator+(CallList<Left...>, CallList<Right...>);

template <class First, class... Seconds>
CallList<Call<First, Seconds>...> Combine(KindList<Seconds...>);

template <class... Kinds>
CallList<Call<Kinds>...> GetCalls(KindList<Kinds...>);
template <class... Firsts, class Seconds>
auto GetCalls(KindList<Firsts...>, Seconds seconds) -> decltype((Combine<Firsts>(seconds) + ...));

/// What a missing case returns. It leaves the choice of the common type to the others.
struct Nothing
{
};

template <class Function, class Call>
struct Result : std::type_identity<Nothing>
{
};
template <class Function, class... Kinds>
    requires std::is_invocable_v<Function&, Kinds&...>
struct Result<Function, Call<Kinds...>> : std::invoke_result<Function&, Kinds&...>
{
};

/// The type that can hold any of the results. References stay references when all are the same.
template <class First, class... Others>
struct Common : Common<First, typename Common<Others...>::type>
{
};
template <class First, class Second>
struct Common<First, Second> : std::common_type<First, Second>
{
};
template <class Type>
struct Common<Type> : std::type_identity<Type>
{
};
template <class Type>
struct Common<Type, Type> : std::type_identity<Type>
{
};
template <class Type>
struct Common<Type, Nothing> : std::type_identity<Type>
{
};
template <class Type>
struct Common<Nothing, Type> : std::type_identity<Type>
{
};
template <>
struct Common<Nothing, Nothing> : std::type_identity<Nothing>
{
};

/// Only a case that names the kinds it takes can be asked: any other would be compiled for kinds that it isn't for.
template <class Function, class... Calls>
constexpr bool IsOfUse = true;
template <class Function, class... Calls>
    requires requires { &Function::operator(); }
constexpr bool IsOfUse<Function, Calls...> = (Calls::template Fits<Function> || ...);

template <class... Functions>
struct Cases : Functions...
{
    using Functions::operator()...;

    template <class... Calls>
    static constexpr bool AreOfUse = (IsOfUse<Functions, Calls...> && ...);
    template <class Call>
    static constexpr bool AnyFits = (Call::template Fits<Functions> || ...);
};

/// Asks the cases and keeps their answer.
template <class Function, class List>
class Answer;
template <class Function, class... Calls>
class Answer<Function, CallList<Calls...>>
{
    static_assert(Function::template AreOfUse<Calls...>,
                  "a case fits no kind of these curves: does it want to change one that is const?");

    using Result = typename Common<typename visiting::Result<Function, Calls>::type...>::type;
    using Kept =
        std::conditional_t<std::is_void_v<Result>, Nothing,
                           std::conditional_t<std::is_reference_v<Result>,
                                              std::reference_wrapper<std::remove_reference_t<Result>>, Result>>;

public:
    explicit Answer(Function& cases) : m_cases(cases) {}

    template <class... Kinds>
    void Ask(Kinds&... curves)
    {
        if constexpr (!std::is_invocable_v<Function&, Kinds&...>)
        {
            static_assert(!Function::template AnyFits<Call<Kinds...>>, "several cases fit these kinds equally well");
            ThrowNotImplemented();
        }
        else if constexpr (std::is_void_v<Result>)
            m_cases(curves...);
        else
            m_result.emplace(m_cases(curves...));
    }

    Result Get()
    {
        if constexpr (!std::is_void_v<Result>)
        {
            if (!m_result) // the curve has not told the visitor what it is
                ThrowNotImplemented();
            return *std::move(m_result);
        }
    }

private:
    Function& m_cases;
    std::optional<Kept> m_result;
};

} // namespace cadcam::visiting
