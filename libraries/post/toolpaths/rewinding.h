#pragma once

#include <post/builders/PoseSolver.h>

#include <optional>

/// How a rotary axis follows a toolpath that winds around it further than the axis travels: on the way the tool is
/// drawn back, and the axis turned back by whole turns.
namespace post
{

/// Steps in a row to whose angles the same whole turns are added.
struct TurnedStretch
{
    std::size_t first = 0;
    std::int32_t turns = 0;

    /// Whether the axis has to reach its limit before it is turned back, somewhere between the step before and the
    /// first one; otherwise the step before is the place for it.
    bool startsAtLimit = false;

    bool operator==(const TurnedStretch&) const = default;
};

/// Divides a toolpath into as few stretches as the travel of an axis allows. Where the toolpath leaves the part between
/// two cuts, and a stretch can begin there, no cut is interrupted.
/// @returns nothing when even that doesn't bring all angles within the limits
[[nodiscard]] ROVAN_API std::optional<std::vector<TurnedStretch>> PlanTurns(const PostedSteps& steps, std::size_t axis,
                                                                            const PoseSolver& solver);

/// Adds the turns, and between the stretches the steps that turn the axis back.
/// @throws vxPostException NoRewinding where the tool can't be drawn back; all steps are left as they were
ROVAN_API void AddTurns(PostedSteps& steps, std::size_t axis, const std::vector<TurnedStretch>& stretches,
                        const PoseSolver& solver);

} // namespace post
