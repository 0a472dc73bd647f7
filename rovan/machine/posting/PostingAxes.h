#pragma once

#include <post/machines/vxMachDef.h>

#include <misc/core/vxstring.h>

#include <array>
#include <vector>

/// The axes that move the tool along the workpiece, with what posting needs to know of them.
struct PostingAxes
{
    using Point = post::vxMachDef::Point;
    using Position = post::vxMachDef::Position;

    struct Linear
    {
        misc::vxstring name;
        Point direction; ///< in which the tool moves along the workpiece
        double minimum = 0;
        double maximum = 0;
        Position position = Position::Head;
        post::LinearAxes::Carriers carriers = {}; ///< among the rotary axes below
    };
    struct Rotary
    {
        misc::vxstring name;
        post::RotaryAxis axis;
        Position position = Position::Head;
    };

    std::array<Linear, 3> linear; ///< X, Y and Z

    /// Along the machine: those of the table from the workpiece on, then those of the head towards the tool.
    std::vector<Rotary> rotary;
};
