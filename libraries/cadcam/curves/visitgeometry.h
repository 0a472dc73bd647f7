#pragma once

#include <cadcam/curves/visiting.h>
#include <cadcam/errors/raising.h>

namespace cadcam
{

/// Calls the case for what the curve is, in the plane or in space.
///
///     const double radius = VisitGeometry(
///         curve,
///         [](const vx2dArc<double>& arc) { return arc.GetRadius(); },
///         [](const vx2dGeometry<double>&) { return 0.0; }); // all other kinds
///
/// The result has the common type of what the cases return; a reference, when all return the same.
/// @throws misc::vxException "Not implemented" for a kind without a case
template <class Curve, class... Functions>
decltype(auto) VisitGeometry(Curve&& curve, Functions&&... functions)
{
    visiting::Cases cases{std::forward<Functions>(functions)...};
    using Calls = decltype(visiting::GetCalls(visiting::GetKinds(curve)));
    visiting::Answer<decltype(cases), Calls, &ThrowNotImplemented> answer(cases);
    visiting::CallWithKind(curve, [&](auto& known) { answer.Ask(known); });
    return answer.Get();
}

/// The same for two curves at once.
///
///     return VisitPair(
///         first, second,
///         [](const vx2dLine<double>& a, const vx2dLine<double>& b) { return IntersectLineLine(a, b); },
///         [](const vx2dLine<double>& a, const vx2dArc<double>& b) { return IntersectLineArc(a, b); });
template <class First, class Second, class... Functions>
decltype(auto) VisitPair(First&& first, Second&& second, Functions&&... functions)
{
    visiting::Cases cases{std::forward<Functions>(functions)...};
    using Calls = decltype(visiting::GetCalls(visiting::GetKinds(first), visiting::GetKinds(second)));
    visiting::Answer<decltype(cases), Calls, &ThrowNotImplemented> answer(cases);
    visiting::CallWithKind(first, [&](auto& a) { visiting::CallWithKind(second, [&](auto& b) { answer.Ask(a, b); }); });
    return answer.Get();
}

} // namespace cadcam
