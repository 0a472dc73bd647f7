#pragma once

#include <post/machines/vxMachDef.h>
#include <post/moves/vxPostedMove.h>
#include <post/vxQDLParam.h>

#include <array>

/// Which of the two ways in which the rotary axes give a tool its direction a toolpath takes.
namespace post
{

enum class Solution : std::uint32_t
{
    First,
    Second
};

/// Which solution is taken, and why.
struct ROVAN_API SolutionChoice
{
    Solution solution = Solution::First;
    std::array<bool, 2> areInside = {}; ///< whether the first and the second one stay within the limits
    bool turnsOver = false;             ///< whether the other one is nearer, but for limits or parameters

    bool operator==(const SolutionChoice&) const = default;
};

/// Whether a step keeps the limits that count. Whole turns don't count.
[[nodiscard]] ROVAN_API bool IsWithinLimits(const vxPostedMove& move, const vxMachDef& machine,
                                            const vxQDLParam& parameters);

/// Takes the one that stays within the limits; when both do, or neither, the parameters decide. Whole turns don't
/// count. All moves are of the kind that the machine makes.
[[nodiscard]] ROVAN_API SolutionChoice ChooseSolution(const vxPostedMove& previous, const vxPostedMove& first,
                                                      const vxPostedMove& second, const vxMachDef& machine,
                                                      const vxQDLParam& parameters);

/// The one for which no rotary axis has to turn as far as one does for the other.
[[nodiscard]] ROVAN_API Solution ChooseNearestSolution(const vxPostedMove& previous, const vxPostedMove& first,
                                                       const vxPostedMove& second, const vxMachDef& machine,
                                                       const vxQDLParam& parameters);

/// With which one a toolpath starts, as the parameters want it.
[[nodiscard]] ROVAN_API Solution ChooseStartSolution(const vxPostedMove& first, const vxPostedMove& second,
                                                     const vxQDLParam& parameters);

} // namespace post
