#pragma once

#include <cstdint>

namespace rovan
{

/// What a misc::vxWarningMessage warns of, for those who treat some warnings in their own way.
enum WarningKind : std::uint64_t
{
    PlainWarning = 0, ///< also a line of the log
    UnreportedWarning = 1,
    LoadWarning = 2,                ///< the machine or the job isn't as it should be
    ToolPointControlWarning = 1000, ///< RTCP can't be applied to a move
    LargeTurnWarning = 1100,        ///< a move turns an axis by more than 180 degrees, as if by mistake
    TailStockWarning = 1400,        ///< the tail stock touches the workpiece
    VerificationWarning = 1500
};

} // namespace rovan
