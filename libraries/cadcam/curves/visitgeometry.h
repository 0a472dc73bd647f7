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

#include <type_traits>
#include <utility>
#include <variant>

/// What VisitGeometry and VisitPair, at the end of this file, are made of.
namespace cadcam::visiting
{

/// A curve as what it is.
template <class... Kinds>
using OneOf = std::variant<Kinds*...>;
template <class T>
using PlaneCurve = OneOf<vx2dPolyLine<T>, vx2dContour<T>, vx2dArc<T>, vx2dLine<T>, vx2dPoint<T>>;
template <class T>
using ConstPlaneCurve =
    OneOf<const vx2dPolyLine<T>, const vx2dContour<T>, const vx2dArc<T>, const vx2dLine<T>, const vx2dPoint<T>>;
template <class T>
using ConstSpaceCurve = OneOf<const vx3dPolyLine<T>, const vx3dArc<T>, const vx3dLine<T>, const vx3dPoint<T>>;

template <class T>
[[nodiscard]] PlaneCurve<T> Identify(vx2dGeometry<T>& curve);
template <class T>
[[nodiscard]] ConstPlaneCurve<T> Identify(const vx2dGeometry<T>& curve);
template <class T>
[[nodiscard]] ConstSpaceCurve<T> Identify(const vx3dGeometry<T>& curve);

template <class... Functions>
struct Cases : Functions...
{
    using Functions::operator()...;
};

/// What a missing case returns. It leaves the choice of the common type to the others.
struct Nothing
{
};

template <class Function, class... Kinds>
struct Result : std::type_identity<Nothing>
{
};
template <class Function, class... Kinds>
    requires std::is_invocable_v<Function&, Kinds&...>
struct Result<Function, Kinds...> : std::invoke_result<Function&, Kinds&...>
{
};

} // namespace cadcam::visiting

template <class T>
    requires(!std::is_same_v<T, cadcam::visiting::Nothing>)
struct std::common_type<cadcam::visiting::Nothing, T> : std::decay<T>
{
};
template <class T>
    requires(!std::is_same_v<T, cadcam::visiting::Nothing>)
struct std::common_type<T, cadcam::visiting::Nothing> : std::decay<T>
{
};

namespace cadcam::visiting
{

template <class Function, class First, class... Seconds>
using CommonResultWith = std::common_type_t<typename Result<Function, First, Seconds>::type...>;

template <class Function, class... Curves>
struct CommonResult;
template <class Function, class... Kinds>
struct CommonResult<Function, OneOf<Kinds...>> : std::common_type<typename Result<Function, Kinds>::type...>
{
};
template <class Function, class... Firsts, class... Seconds>
struct CommonResult<Function, OneOf<Firsts...>, OneOf<Seconds...>>
    : std::common_type<CommonResultWith<Function, Firsts, Seconds...>...>
{
};

template <class Function, class... Curves>
auto Visit(Function cases, const Curves&... curves)
{
    using Result = typename CommonResult<Function, Curves...>::type;
    static_assert(!std::is_same_v<Result, Nothing>, "no case fits any kind of curve");
    return std::visit(
        [&cases](auto*... known) -> Result
        {
            if constexpr (std::is_invocable_v<Function&, decltype(*known)...>)
                return cases(*known...);
            else
                ThrowNotImplemented();
        },
        curves...);
}

} // namespace cadcam::visiting

namespace cadcam
{

/// Calls the case for what the curve is, in the plane or in space.
///
///     const double radius = VisitGeometry(
///         curve,
///         [](const vx2dArc<double>& arc) { return arc.GetRadius(); },
///         [](const vx2dGeometry<double>&) { return 0.0; }); // all other kinds
///
/// The result has the common type of what the cases return.
/// @throws misc::vxException "Not implemented" for a kind without a case
template <class Curve, class... Functions>
auto VisitGeometry(Curve&& curve, Functions&&... cases)
{
    return visiting::Visit(visiting::Cases{std::forward<Functions>(cases)...}, visiting::Identify(curve));
}

/// The same for two curves at once.
///
///     return VisitPair(
///         first, second,
///         [](const vx2dLine<double>& a, const vx2dLine<double>& b) { return IntersectLineLine(a, b); },
///         [](const vx2dLine<double>& a, const vx2dArc<double>& b) { return IntersectLineArc(a, b); });
template <class First, class Second, class... Functions>
auto VisitPair(First&& first, Second&& second, Functions&&... cases)
{
    return visiting::Visit(visiting::Cases{std::forward<Functions>(cases)...}, visiting::Identify(first),
                           visiting::Identify(second));
}

} // namespace cadcam
