#pragma once

#include <post/machines/vxMachDef.h>
#include <post/moves/vxPostedMove.h>
#include <post/vxAxisLimitsRecord.h>

#include <misc/core/vxstring.h>

/// Whether posted moves stay within the limits of the machine. Move and machine have the same number of rotary axes.
///
/// Each check is true when a value is outside, and widens the record by it; whoever only wants the answer takes
/// `Exceeds...`. The tolerance is a length or an angle in degrees.
namespace post
{

/// How far beyond its limits a linear axis may stand in a toolpath: so much does rounding leave where a table has been
/// turned to bring it inside.
inline constexpr double LinearLimitTolerance = 1e-9;

/// Gives slides that can't move at all the only value that they have, where no more than a thousandth of a millimetre
/// is missing: so much comes of the rounded numbers of toolpaths.
/// @param point the values of the linear axes
[[nodiscard]] ROVAN_API vxMachDef::Point SettleLockedSlides(vxMachDef::Point point, const vxMachDef& machine);

bool ROVAN_API CheckLinearLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance,
                                 vxAxisLimitsRecord& record);
bool ROVAN_API CheckRotaryLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance,
                                 vxAxisLimitsRecord& record);

/// Lets angles pass that whole turns would bring inside.
bool ROVAN_API CheckRotaryLimitsModulo(const vxPostedMove& move, const vxMachDef& machine, double tolerance,
                                       vxAxisLimitsRecord& record);

/// @param tolerance of the rotary axes; the linear ones have LinearLimitTolerance
bool ROVAN_API CheckAllLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance,
                              vxAxisLimitsRecord& record);

[[nodiscard]] ROVAN_API bool ExceedsLinearLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance);
[[nodiscard]] ROVAN_API bool ExceedsRotaryLimits(const vxPostedMove& move, const vxMachDef& machine, double tolerance);
[[nodiscard]] ROVAN_API bool ExceedsRotaryLimitsModulo(const vxPostedMove& move, const vxMachDef& machine,
                                                       double tolerance);

/// @param advice what the user can do, for the end of the text
/// @throws vxPostException LimitsExceeded, whose text lists all that the record holds; MissingLimitedAxis when that
/// names an axis which the machine doesn't have
[[noreturn]] ROVAN_API void ThrowMachineLimitsError(const vxAxisLimitsRecord& record, const vxMachDef& machine,
                                                    const misc::vxstring& advice = {});

} // namespace post
