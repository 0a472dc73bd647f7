#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

/// Which part the first clamping of a programme holds, and where that was left. The next programme can take it over
/// from there, on machines with a "T_f_axis".
struct MountingRecord
{
    struct Place
    {
        misc::vxstring name;
        cadcam::vxMatrix<double, 4, 4> matrix; ///< only moves it
    };

    static constexpr std::int32_t NotFilled = -1;

    std::int32_t operationNumber = NotFilled;
    misc::vxstring mountedWorkpiece; ///< that has no initial stock; may be empty
    Place stock;
    Place workpiece;

    /// How often a stock has been handed over after it was cut.
    std::int32_t transferCount = 0;

    /// Takes what the current operation mounts, unless that is known already.
    void Fill(const Core& core);
    /// The programme goes: keeps where both stand.
    void RememberPlaces(const rovan::vxNameMap& objects);
};

} // namespace shell
